import { seconds } from "../days";
import { sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import { closePool, openPool } from "../quest_book";
import { tables } from "../tables";

/** Row of the event in the activity table. */
const EVENT = 28;
/** The pool of its quests. */
const QUESTS = 81;

/** Every player has this event once, from their first day on. */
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
