import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/** Returns the row ID of a gloop's figure in the costume that it wears. */
export const viewRoleId = (gloopId: number, fashionId: number) =>
  GameDataRole.getViewRoleId(gloopId, fashionId) || gloopId;

export const ownViewRoleId = (gloopId: number) => GameDataRole.getSelfViewRoleId(gloopId) || gloopId;
