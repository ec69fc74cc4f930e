import { nextTaskChange } from "#scripts/game_data/rules/celebration";
import { seconds, secondsAt } from "../days";
import type { Player } from "../player";
import { closePool, openPool } from "../quest_book";
import { questsByPool } from "../tables";
import { partRun } from "./celebration";

const QUESTS = 24;

/** Opens new tasks every day. What wasn't claimed by then is lost, as the help page says. */
export function settle({ record }: Player) {
  const times = record.timeManger;
  const run = partRun(record, "CelebrationTasks");
  if (run && seconds() < times.celebrationTaskTime) return;
  if (!run) {
    if (times.celebrationTaskTime) closePool(record, QUESTS);
    times.celebrationTaskTime = 0;
    return;
  }
  const { part, end } = run;
  times.celebrationTaskTime = Math.min(end, nextTaskChange(secondsAt(part.BeginTime), seconds()));
  openPool(record, QUESTS);
  for (const quest of questsByPool[QUESTS] ?? []) {
    const task = record.GameSimpleTaskManager.get(quest.ID);
    // Each run of the part has its own tasks.
    if (quest.actChildId !== part.ID) record.GameSimpleTaskManager.remove(quest.ID);
    // The player has already logged in today.
    else if (task && quest.typeId === "week_sign") task.count = quest.count;
  }
}
