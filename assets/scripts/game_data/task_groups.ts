import type { GameSimpleTask } from "#scripts/entity/task_records";
import { AppConst } from "#scripts/protocol/app_const";
import type { TaskConfigData } from "./tables/task_config_data";

const { TaskType } = AppConst;

/** Available tasks by ID. */
export type TaskGroup = Record<string, GameSimpleTask>;

type Test = (tables: TaskConfigData, id: string) => boolean;

const isOfType =
  (...types: number[]): Test =>
  (tables, id) =>
    types.some((type) => tables.isTaskType(id, type));

/**
 * A task belongs to the first group whose test matches. Tasks without a group are handled by their features.
 */
const groupTests = {
  mainTasks: (tables, id) => tables.isMainTask(id),
  dailyTasks: (tables, id) => tables.isDailyTask(id),
  shareTasks: (tables, id) => tables.isShareTaskItem(id),
  sevenWelfareTasks: (tables, id) => tables.isSevenWelfareTask(id),
  battlepassTasks: (tables, id) => tables.isBattlepassTask(id),
  drawHeroWeekTasks: isOfType(TaskType.DrawHeroWeek, TaskType.NewHandDrawHeroWeek),
  diamondDrawWeekTasks: isOfType(TaskType.DiamondDrawWeek, TaskType.NewHandDiamondDrawWeek),
  celebrationTasks: (tables, id) => tables.isCelebrationTaskItem(id),
  linkageCardWeekTasks: (tables, id) => tables.isLinkageCardWeekTaskItem(id),
  linkageCardAchTasks: (tables, id) => tables.isLinkageCardAchTaskItem(id),
  linkageCardTasks: (tables, id) => tables.isLinkageCardTaskItem(id),
} satisfies Record<string, Test>;

export type TaskGroupName = keyof typeof groupTests;
export type TaskGroups = Record<TaskGroupName, TaskGroup>;

const taskGroupNames = Object.keys(groupTests) as TaskGroupName[];

export function createTaskGroups() {
  return Object.fromEntries(taskGroupNames.map((name) => [name, {}])) as TaskGroups;
}

export function findTaskGroup(tables: TaskConfigData, id: string) {
  return taskGroupNames.find((name) => groupTests[name](tables, id));
}
