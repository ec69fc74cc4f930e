import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGloop } from "#scripts/entity/roster_records";

/** ID of a gloop of quality A. */
export const GLOOP_A_ID = 19010001;
export const GLOOP_S_ID = 19010004;
export const GLOOP_SS_ID = 19010002;
export const GLOOP_SSS_ID = 19010037;

export function addGloop(player: GamePlayer, ID: number, values: Partial<GameGloop> = {}) {
  const gloop = Object.assign(new GameEntity.GameGloop(), { ID, Level: 1, ...values });
  player.GloopManager.add(ID, gloop);
  return gloop;
}

export function setItem(player: GamePlayer, ItemId: number, Count: number) {
  player.BagManager.add(ItemId, Object.assign(new GameEntity.GameItem(), { ItemId, Count }));
}

export function setLineup(player: GamePlayer, type: number, ids: readonly number[]) {
  const lineup = new GameEntity.LineupManager();
  ids.forEach((id, index) => {
    lineup.GloopIds.add(index, id);
  });
  player.LineupMgr.add(type, lineup);
}
