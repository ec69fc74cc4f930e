import { bus, neighbour } from "#scripts/client_core/business";
import type { GamePlayer } from "#scripts/entity/game_player";

/*
 * What the fight's picture asks of features that load after it. Without them a gloop wears nothing and the
 * line-up is what the record says.
 */

interface Roster {
  /** The role that is seen: a fashion has one of its own. */
  getViewRoleId(gloopId: number, fashionId: number): number;
  getSelfViewRoleId(gloopId: number): number;
}

interface Lineups {
  getArrayLineByType(type: number): number[];
  getLineByType(type: number): number[];
  handleLineUpChange(...details: unknown[]): void;
}

interface Guide {
  guideTriggered?: boolean;
  isGuiding(): boolean;
}

interface Player {
  getGamePlayer(): GamePlayer;
  addCoinCount: number;
}

export const player = () => bus.getModule("GameDataPlayer") as unknown as Player;
export const lineups = () => neighbour<Lineups>("gamedata_lineup");
export const guide = () => neighbour<Guide>("GuideManager");

const roster = () => neighbour<Roster>("gamedata_role");

export function viewRoleId(gloopId: number, fashionId: number) {
  return roster()?.getViewRoleId?.(gloopId, fashionId) || gloopId;
}

export function ownViewRoleId(gloopId: number) {
  return roster()?.getSelfViewRoleId?.(gloopId) || gloopId;
}

interface Wings {
  getSpinPath(wingGroupId: number): string;
  getSeniorSpinPathByWingSeniorId(seniorWingId: number): string;
}

interface Mounts {
  getSpineInfo(mountId: number): { spine: string; offsetY: number } | undefined;
  bFightEnd?(): boolean;
}

export const wings = () => neighbour<Wings>("GameDataWing");
export const mounts = () => neighbour<Mounts>("GameDataMount");

interface Journey {
  /** Counts the round, and tells whether it was the last one. */
  bFightEnd(): boolean;
}

export const journey = () => neighbour<Journey>("WestJourneyData");
