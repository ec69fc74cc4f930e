import { getNextTaskChange } from "#scripts/game_data/rules/celebration";
import { getNowInSeconds, parseDateSeconds } from "../days";
import type { Player } from "../player";
import { removeQuestPool, restartQuestPool } from "../quest_progress";
import { questsByPool } from "../tables";
import { findRunningPart } from "./celebration";

const QUEST_POOL = 24;

/** Opens new tasks every day. Unclaimed rewards are lost, as the help page says. */
export function settle({ record }: Player) {
  const times = record.timeManger;
  const run = findRunningPart(record, "CelebrationTasks");
  if (run && getNowInSeconds() < times.celebrationTaskTime) return;
  if (!run) {
    if (times.celebrationTaskTime) removeQuestPool(record, QUEST_POOL);
    times.celebrationTaskTime = 0;
    return;
  }
  const { part, end } = run;
  times.celebrationTaskTime = Math.min(
    end,
    getNextTaskChange(parseDateSeconds(part.BeginTime), getNowInSeconds()),
  );
  restartQuestPool(record, QUEST_POOL);
  for (const quest of questsByPool[QUEST_POOL] ?? []) {
    const task = record.GameSimpleTaskManager.get(quest.ID);
    // Remove the tasks of other runs, because each run has its own.
    if (quest.actChildId !== part.ID) record.GameSimpleTaskManager.remove(quest.ID);
    // Complete the task for logging in, because the player has already logged in today.
    else if (task && quest.typeId === "week_sign") task.count = quest.count;
  }
}
