import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/** The figure that a gloop is shown with, in what he wears. */
export const viewRoleId = (gloopId: number, fashionId: number) =>
  GameDataRole.getViewRoleId(gloopId, fashionId) || gloopId;

export const ownViewRoleId = (gloopId: number) => GameDataRole.getSelfViewRoleId(gloopId) || gloopId;
