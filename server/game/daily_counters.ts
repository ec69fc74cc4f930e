import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { Handlers } from "./handler";
import type { Player } from "./player";
import { requireRow } from "./request_error";
import { tables } from "./tables";

/**
 * Prefix of a counter's ID. The IDs up to 1011 belong to windows after the login, cookies, gifts, the arena and
 * VIP. Give new counters an ID from 2000 on, and list it here.
 */
const DAILY_PREFIX = "1_";

export const getDailyCounter = (record: GamePlayer, id: number) =>
  record.CycleManager.get(DAILY_PREFIX + id)?.CurrValue ?? 0;

export function addToDailyCounter(record: GamePlayer, id: number, count = 1) {
  const item = new GameEntity.CycleItem();
  item.CurrValue = getDailyCounter(record, id) + count;
  item.LastChange = clock.now();
  record.CycleManager.add(DAILY_PREFIX + id, item);
}

export function onNewDay({ record }: Player) {
  for (const key of record.CycleManager.keys())
    if (key.startsWith(DAILY_PREFIX)) record.CycleManager.remove(key);
}

export const handlers: Handlers = {
  /** Marks a window that opens after the login as seen today. */
  PopQueueSetMap({ record }, { QueueId }) {
    addToDailyCounter(record, requireRow(tables.PopqueueConfigData, QueueId).ID);
  },
};
