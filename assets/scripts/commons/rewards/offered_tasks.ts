import { core } from "#scripts/client_core/modules/core_module";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { TaskConst } from "#scripts/game_data/task_const";

export type TaskRow = TableRow<"TaskConfigData">;

/** The kind of task that is done by sharing the game. */
export const SHARE_GAME = "share_game";

/** Whether the player can do the task at all, on this device and by now. */
export function isOffered({ ID, typeId }: TaskRow) {
  return Boolean(ID) && (typeId !== SHARE_GAME || core.Frame.canShare2SNS()) && GameDataTask.isTaskUnlock(ID);
}

const { Completed, Activated, Received } = TaskConst.TaskState;
const ORDER: readonly number[] = [Completed, Activated, Received];

/** What can be claimed stands first, what has been claimed last. */
export function claimableFirst(tasks: readonly TaskRow[]) {
  const placeOf = ({ ID }: TaskRow) => ORDER.indexOf(GameDataTask.getDailyTaskState(ID));
  return tasks.toSorted((a, b) => placeOf(a) - placeOf(b));
}

/** The flat list of the task tables: id, count, id, count. */
export const rewardsOf = ({ rewards }: TaskRow) =>
  rewards.flatMap((item, i) => (i % 2 === 0 ? [{ item, count: rewards[i + 1] }] : []));
