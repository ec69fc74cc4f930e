import { neighbour } from "#scripts/client_core/modules/business";

/** The figure that a gloop is shown with, in what he wears. */
export const viewRoleId = (gloopId: number, fashionId: number) =>
  neighbour("gamedata_role").getViewRoleId(gloopId, fashionId) || gloopId;

export const ownViewRoleId = (gloopId: number) =>
  neighbour("gamedata_role").getSelfViewRoleId(gloopId) || gloopId;
