import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/** Returns the ID of the `UnitData` row with the appearance of a gloop in a costume. */
export const getAppearanceId = (gloopId: number, fashionId: number) =>
  GameDataRole.getViewRoleId(gloopId, fashionId) || gloopId;

/**
 * Returns the ID of the `UnitData` row with the appearance of the player's own gloop, in the costume that it
 * wears.
 */
export const getOwnAppearanceId = (gloopId: number) => GameDataRole.getSelfViewRoleId(gloopId) || gloopId;
