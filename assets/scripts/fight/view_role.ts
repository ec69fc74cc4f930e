import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";

/** Figure of a gloop with the costume that it wears. */
export const viewRoleId = (gloopId: number, fashionId: number) =>
  GameDataRole.getViewRoleId(gloopId, fashionId) || gloopId;

export const ownViewRoleId = (gloopId: number) => GameDataRole.getSelfViewRoleId(gloopId) || gloopId;
