import { seconds } from "../days";
import { sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import { closePool, openPool } from "../quest_book";
import { tables } from "../tables";

/** Line of the event in the activity table, and the pool of its quests. */
const EVENT = 28;
const QUESTS = 81;

/** Every player has the event once, from his first day on. */
export function settle(player: Player) {
  const { record } = player;
  const { Draw10000Mgr } = record.ActivityManager;
  if (Draw10000Mgr.EndTime) {
    if (Draw10000Mgr.EndTime <= seconds()) sendLeftovers(player, closePool(record, QUESTS));
    return;
  }
  const { CreateTime } = record.timeManger;
  Draw10000Mgr.StartTime = CreateTime;
  Draw10000Mgr.EndTime = CreateTime + 60 * (tables.ActivityConfigData.getField(EVENT, "RunTime") ?? 0);
  if (Draw10000Mgr.EndTime > seconds()) openPool(record, QUESTS);
}
