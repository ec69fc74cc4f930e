import { AppConst } from "#scripts/protocol/app_const";
import { ConfigData, groupRows, type Keyed, keyRows } from "./config_data";
import type { TableRow } from "./table_rows";

type Task = TableRow<"TaskConfigData">;
type Pool = TableRow<"TaskPoolConfigData">;
type Id = number | string;

const { TaskType, BPTaskPoolID } = AppConst;

/** All tasks. A task's pool determines its kind, and for seven-day events also the event. */
export class TaskConfigData extends ConfigData<Task> {
  private readonly pools: Keyed<Pool>;
  private readonly tasksByPool = groupRows(this.rows, "poolId");

  constructor(tasks?: readonly Task[], pools: readonly Pool[] = []) {
    super(tasks);
    this.pools = keyRows(pools, "ID");
  }

  getTaskType(id: Id): number | undefined {
    return this.findPool(id)?.unitId;
  }

  isTaskType(id: Id, type: number) {
    return this.getTaskType(id) === type;
  }

  isMainTask(id: Id) {
    return this.isTaskType(id, TaskType.Main);
  }

  isDailyTask(id: Id) {
    return isDailyType(this.getTaskType(id));
  }

  isShareTaskItem(id: Id) {
    return this.isTaskType(id, TaskType.ShareTaskAct);
  }

  isLinkageCardTaskItem(id: Id) {
    return this.isTaskType(id, TaskType.LinkageCardTask);
  }

  isLinkageCardWeekTaskItem(id: Id) {
    return this.isTaskType(id, TaskType.LinkageCardWeek);
  }

  isLinkageCardAchTaskItem(id: Id) {
    return TaskType.LinkageCardAch.some((type) => this.isTaskType(id, type));
  }

  isSevenWelfareTask(id: Id) {
    return this.findPool(id)?.typeId === "seven_task";
  }

  isCelebrationTaskItem(id: Id) {
    return this.findPool(id)?.typeId === "celebration_task";
  }

  isBattlepassTask(id: Id) {
    const pool = this.getField(id, "poolId");
    return pool === BPTaskPoolID.DayTask || pool === BPTaskPoolID.WeekTask;
  }

  /** Returns the ID of the task's seven-day event, or 0 if there is none. */
  getTaskActId(id: Id): number {
    return Number(this.findPool(id)?.argument_6) || 0;
  }

  isKillEnemyCountTargetType(id: Id) {
    return this.getField(id, "typeId") === "kill_enemy_count";
  }

  getTaskName(id: Id): string | undefined {
    return this.getField(id, "name");
  }

  getAllDailyTask(): Keyed<Task> {
    return keyRows(this.getTasksInPools(this.filterPools((pool) => isDailyType(pool.unitId))), "ID");
  }

  /** Returns an event's tasks for a day. Each pool of the event is one day, in ascending order. */
  getSevenWelfareTaskByIndex(eventId: Id, day: number): Task[] {
    const days = this.filterPools(
      (pool) => pool.typeId === "seven_task" && pool.argument_6 === Number(eventId),
    );
    return this.getTasksInPools(days.slice(day - 1, day));
  }

  getShareTaskList(): Task[] {
    return this.getTasksInPools(this.getPoolsOfType(TaskType.ShareTaskAct));
  }

  getLinkageCardTaskList(): Task[] {
    return this.getTasksInPools(this.getPoolsOfType(TaskType.LinkageCardTask));
  }

  getLinkageCardWeekTaskList(): Task[] {
    return this.getTasksInPools(this.getPoolsOfType(TaskType.LinkageCardWeek));
  }

  /** Returns the tasks of a part of the celebration. */
  getCelebrationTaskList(subActivityId: Id): Task[] {
    const tasks = this.getTasksInPools(this.filterPools((pool) => pool.typeId === "celebration_task"));
    return tasks.filter((task) => task.actChildId === Number(subActivityId));
  }

  getBattlepassTask(): Keyed<Task> {
    const { DayTask, WeekTask } = BPTaskPoolID;
    return keyRows([...(this.tasksByPool[DayTask] ?? []), ...(this.tasksByPool[WeekTask] ?? [])], "ID");
  }

  /** Returns the tasks of a type, by pool ID. */
  getTasksByType(type: number): Keyed<Task[]> {
    return groupRows(this.getTasksInPools(this.getPoolsOfType(type)), "poolId");
  }

  private findPool(id: Id): Pool | undefined {
    const pool = this.getField(id, "poolId");
    return pool === undefined ? undefined : this.pools[pool];
  }

  /** Returns the matching pools in ascending order, without those that have no tasks. */
  private filterPools(test: (pool: Pool) => boolean): Pool[] {
    return Object.values(this.pools).filter((pool) => pool.ID in this.tasksByPool && test(pool));
  }

  private getPoolsOfType(type: number): Pool[] {
    return this.filterPools((pool) => pool.unitId === type);
  }

  private getTasksInPools(pools: Pool[]): Task[] {
    return pools.flatMap((pool) => this.tasksByPool[pool.ID]);
  }
}

function isDailyType(type: number | undefined) {
  return type === TaskType.Daily || type === TaskType.DailyWeekTask;
}

/** Progress rewards of the seven-day events. */
export class SevenTaskConfigData extends ConfigData<TableRow<"SevenTaskConfigData">> {
  private readonly byEvent = groupRows(this.rows, "actId");

  getCfgsById(eventId: Id): TableRow<"SevenTaskConfigData">[] | undefined {
    return this.byEvent[eventId];
  }
}
