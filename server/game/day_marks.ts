import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { Handlers } from "./handler";
import type { Player } from "./player";
import { rowNamed } from "./refusal";
import { tables } from "./tables";

const DAILY = "1_";

/** Returns a counter that restarts every day, by the number of what it counts. */
export const markOf = (record: GamePlayer, id: number) => record.CycleManager.get(DAILY + id)?.CurrValue ?? 0;

export function addToMark(record: GamePlayer, id: number, count = 1) {
  const item = new GameEntity.CycleItem();
  item.CurrValue = markOf(record, id) + count;
  item.LastChange = clock.now();
  record.CycleManager.add(DAILY + id, item);
}

export function newDay({ record }: Player) {
  for (const key of record.CycleManager.keys()) if (key.startsWith(DAILY)) record.CycleManager.remove(key);
}

export const handlers: Handlers = {
  /** Notes that a window that greets the player was seen today. */
  PopQueueSetMap({ record }, { QueueId }) {
    addToMark(record, rowNamed(tables.PopqueueConfigData, QueueId).ID);
  },
};
