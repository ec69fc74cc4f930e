/**
 * What only the game server decides and no message tells. Client and local services take it from here, so that
 * they cannot disagree.
 */

/** Stands in a delta for a map entry that is gone, and for a plain value that is no longer set. */
export const REMOVED = null;

/** `State` of a player on the guild war's map. From `Relive` on the player is out of action. */
export enum GVGState {
  STAY = 0,
  March = 1,
  PVC = 2,
  PVP = 3,
  Relive = 4,
  Embattle = 5,
  DIE = 6,
}

/** `PVPRet` of a player on the guild war's map. */
export enum GVGPVPRet {
  Defeat = 0,
  Victory = 1,
}

/** `SlotType` of a cell in the mine. */
export enum SlotType {
  Soil = 1,
  Stone = 2,
  Blank = 3,
}
