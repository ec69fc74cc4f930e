import { getNowInSeconds } from "../days";
import type { Player } from "../player";
import { removeQuestPool, restartQuestPool } from "../quest_progress";
import { tables } from "../tables";
import { mailUnclaimedRewards } from "../unclaimed_rewards";

/** The event's row in the activity table. */
const EVENT_ROW = 28;
/** Pool with the event's quests. */
const QUEST_POOL = 81;

/** Updates the event, which each player has once, starting on their first day. */
export function settle(player: Player) {
  const { record } = player;
  const { Draw10000Mgr } = record.ActivityManager;
  if (Draw10000Mgr.EndTime) {
    if (Draw10000Mgr.EndTime <= getNowInSeconds())
      mailUnclaimedRewards(player, removeQuestPool(record, QUEST_POOL));
    return;
  }
  const { CreateTime } = record.timeManger;
  Draw10000Mgr.StartTime = CreateTime;
  Draw10000Mgr.EndTime = CreateTime + 60 * (tables.ActivityConfigData.getField(EVENT_ROW, "RunTime") ?? 0);
  if (Draw10000Mgr.EndTime > getNowInSeconds()) restartQuestPool(record, QUEST_POOL);
}
