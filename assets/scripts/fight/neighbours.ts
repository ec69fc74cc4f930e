import { bus, neighbour } from "#scripts/client_core/modules/business";
import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * What the fight's picture asks of features that load after it. Without them a gloop wears nothing and the
 * line-up is what the record says.
 */

interface Player {
  getGamePlayer(): GamePlayer;
  addCoinCount: number;
}

export const player = () => bus.getModule("GameDataPlayer") as unknown as Player;
export const lineups = () => neighbour("gamedata_lineup");
export const guide = () => neighbour("GuideManager");

const roster = () => neighbour("gamedata_role");

export function viewRoleId(gloopId: number, fashionId: number) {
  return roster()?.getViewRoleId?.(gloopId, fashionId) || gloopId;
}

export function ownViewRoleId(gloopId: number) {
  return roster()?.getSelfViewRoleId?.(gloopId) || gloopId;
}

export const wings = () => neighbour("GameDataWing");
export const mounts = () => neighbour("GameDataMount");

export type MountFigure = NonNullable<ReturnType<NonNullable<ReturnType<typeof mounts>>["getSpineInfo"]>>;

export const journey = () => neighbour("WestJourneyData");
