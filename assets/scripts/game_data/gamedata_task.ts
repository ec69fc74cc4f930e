import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { providers } from "#scripts/global/definitions/providers";
import "#scripts/client_core/phone/sdk_event";
import { findLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { register_handler } from "#scripts/entity/watchers";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { TaskConst } from "./task_const";
import { createTaskGroups, findTaskGroup, type TaskGroupName } from "./task_groups";
import type { TaskId } from "./task_reader";
import { findFirstTask, TaskRedDots } from "./task_red_dots";

const { TaskState } = TaskConst;

/** Triggered by the fight, whose list of events loads later. */
const ENEMY_DEAD: EventName = "ENEMY_DEAD";

/** Event triggered for each changed task of a group. */
const eventByGroup: Partial<Record<TaskGroupName, EventName<[task?: GameSimpleTask]>>> = {
  drawHeroWeekTasks: GameEventType.DRAW_WEEK_TASK_CHAGNGE,
  diamondDrawWeekTasks: GameEventType.DRAW_WEEK_TASK_CHAGNGE,
  celebrationTasks: GameEventType.CELE_TASKS_CHANGE,
  linkageCardWeekTasks: GameEventType.LINKAGE_CARD_TASK,
  linkageCardAchTasks: GameEventType.LINKAGE_CARD_TASK,
  linkageCardTasks: GameEventType.LINKAGE_CARD_TASK,
};

/**
 * Tracks the tasks in the player's record: the current main task, claimable rewards, and notifications.
 * Screens claim the rewards, and the resulting change in the record arrives here.
 */
export class GameDataTaskClass extends TaskRedDots {
  /** Whether a main task has changed since the last notification. */
  mainTaskChanged = false;
  initSubTasksFlag = false;

  init() {
    const rebuild = [GameEventType.GAME_PLAYER_INIT, GameEventType.CONFIG_LOADED];
    const freeAds = findLateEvent("FREE_ADS_RECIEVE_CHANGE");
    for (const event of freeAds ? [...rebuild, freeAds] : rebuild)
      Notifier.listen(event, this.initSubTasks, this);
    Notifier.listen(ENEMY_DEAD, this.onEvtEnemyDead, this);

    register_handler("GamePlayer", "GameSimpleTaskManager", (_player, id, _before, task) => {
      // Forget the count of a removed task. The last series of main tasks repeats, so the task can return and
      // then restarts at 0.
      if (!task) delete this.clientTaskCnt[id];
      this.onTaskUpdate(id, task);
      this.onSimpleTaskUpdate();
    });
    const notify = (event: EventName<[task: GameSimpleTask]>) => (task: GameSimpleTask) =>
      Notifier.trigger(event, task);
    register_handler("GameSimpleTask", "count", notify(GameEventType.TASK_COUNT_UPDATE));
    register_handler("GameSimpleTask", "getReward", notify(GameEventType.TASK_GETREWARD_UPDATE));
    register_handler("GameSimpleTask", "finishTime", notify(GameEventType.TASK_FINISH_UPDATE));
  }

  /**
   * Groups the tasks again, depending on `checkInitSubTasksMode`. 2: always, 1: only if it hasn't succeeded
   * yet, other values: never.
   */
  checkInitSubTasks() {
    const mode = SystemInfo.checkInitSubTasksMode;
    if (mode !== 2 && (mode !== 1 || this.initSubTasksFlag)) return;
    this.initSubTasks();
    if (SystemInfo.checkInitSubTasksGA) GALog.ga("c_tech", { name: `check_task_${mode}` });
  }

  /** Groups all tasks in the record. Does nothing until the tables have loaded. */
  initSubTasks() {
    const tables = this.getTaskConfigData();
    if (!tables) return;
    const groups = createTaskGroups();
    for (const [id, task] of Object.entries(this.getTaskManager().__base_)) {
      const name = findTaskGroup(tables, id);
      if (name) groups[name][id] = task;
    }
    Object.assign(this, groups);
    for (const refresh of Object.values(this.updateByGroup)) refresh();
    // Set the flag last, so that a failed attempt is repeated.
    this.initSubTasksFlag = true;
  }

  /** Called when a task has changed. `task` is undefined if it is no longer available. */
  onTaskChanged(id: TaskId, task?: GameSimpleTask) {
    const tables = this.getTaskConfigData();
    const name = tables && findTaskGroup(tables, `${id}`);
    if (!name) return;
    if (task) this[name][id] = task;
    else delete this[name][id];
    if (name === "mainTasks") this.mainTaskChanged = true;
    this.updateByGroup[name]();
    const event = eventByGroup[name];
    if (event) Notifier.trigger(event, task);
  }

  onSimpleTaskUpdate() {
    if (!SystemInfo.mainTaskOptimize) this.updateTaskData();
    else if (!this.mainTaskChanged) return;
    this.mainTaskChanged = false;
    Notifier.trigger(GameEventType.TASK_MAIN_UPDATE);
    Notifier.trigger(GameEventType.TASK_DAILY_UPDATE);
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }

  /** Finds the first main task whose reward isn't claimed yet, in the whole record. */
  updateTaskData() {
    this.mainTask = findFirstTask(this.getMainTasks().filter((task) => !task.getReward));
  }

  /** If the main task counts kills, counts a kill immediately, because the server reports it later. */
  onEvtEnemyDead() {
    const id = this.mainTask?.ID;
    if (!id || !this.getTaskConfigData().isKillEnemyCountTargetType(id)) return;
    this.clientTaskCnt[id] = this.getTaskCnt(id) + 1;
    Notifier.trigger(GameEventType.TASK_MAIN_UPDATE);
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }

  getCurMainTask() {
    return SystemInfo.mainTaskOptimize ? this.curMainTask : findFirstTask(this.getMainTasks());
  }

  getCurMainTaskId() {
    return this.getCurMainTask()?.ID ?? 0;
  }

  /**
   * Returns the state of a main task. Main tasks form a chain, so all tasks before the current one are done.
   */
  getMainTaskState(id: number) {
    const current = this.getCurMainTask();
    if (!current || current.ID < id) return TaskState.Unactivated;
    return current.ID > id ? TaskState.Received : this.getDailyTaskState(id);
  }

  isMainTaskUnlock(id: number) {
    return this.getMainTaskState(id) >= TaskState.Completed;
  }

  private onTaskUpdate(id: TaskId, task?: GameSimpleTask) {
    if (!SystemInfo.taskOptimize) return;
    this.onTaskChanged(id, task);
    if (SystemInfo.taskUpdateCountOnChange && task?.count === 1) {
      Notifier.trigger(GameEventType.TASK_COUNT_UPDATE, task);
    }
    const event = findLateEvent("SH_TASK_UPDATE");
    if (event) Notifier.trigger(event, { taskId: id, new_value: task });
  }

  private getMainTasks() {
    const tables = this.getTaskConfigData();
    return this.getTaskManager()
      .values()
      .filter((task) => tables.isMainTask(task.ID));
  }
}

export const GameDataTask = new GameDataTaskClass();

providers.isMainQuestDone = (id) => GameDataTask.isMainTaskUnlock(id);

bus.setModule("GameDataTask", GameDataTask);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataTask: GameDataTaskClass;
  }
}
