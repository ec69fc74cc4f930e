/**
 * Values in records and deltas that no table defines. The client and the local server share them here, so
 * that they can't disagree.
 */

/** In a delta: a removed map entry, or a plain value that is no longer set. */
export const REMOVED = null;

/**
 * `State` of a player on the guild war's map. At `Relive` or above, the player is out of action: defeated, or
 * still preparing at home.
 */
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
