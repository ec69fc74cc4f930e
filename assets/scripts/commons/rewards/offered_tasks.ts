import { core } from "#scripts/client_core/modules/core_module";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { TaskConst } from "#scripts/game_data/task_const";

export type TaskRow = TableRow<"TaskConfigData">;

/** Type of the tasks that are completed by sharing the game. */
export const SHARE_TASK = "share_game";

/** Whether the task is possible on this device and already unlocked. */
export function isOffered({ ID, typeId }: TaskRow) {
  return Boolean(ID) && (typeId !== SHARE_TASK || core.Frame.canShare2SNS()) && GameDataTask.isTaskUnlock(ID);
}

const { Completed, Activated, Received } = TaskConst.TaskState;
const STATUS_ORDER: readonly number[] = [Completed, Activated, Received];

/** Sorts tasks: claimable ones first, claimed ones last. */
export function sortClaimableTasksFirst(tasks: readonly TaskRow[]) {
  const getOrder = ({ ID }: TaskRow) => STATUS_ORDER.indexOf(GameDataTask.getDailyTaskState(ID));
  return tasks.toSorted((a, b) => getOrder(a) - getOrder(b));
}

/** Reads the rewards of a task, which the tables list as ID, count, ID, count. */
export const getRewards = ({ rewards }: TaskRow) =>
  rewards.flatMap((item, i) => (i % 2 === 0 ? [{ item, count: rewards[i + 1] }] : []));
