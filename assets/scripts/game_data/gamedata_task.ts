import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { providers } from "#scripts/global/definitions/providers";
import "#scripts/client_core/phone/sdk_event";
import { findLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { register_handler } from "#scripts/entity/watchers";
import { ActTimeType, FUNCID, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { ActivityDataManager } from "./activities/activity_data_manager";
import { ButtonEventInterface } from "./button_event_behavior";
import { ConfigLoad } from "./config_load";
import { getPlayerRecord } from "./own_record";
import { SystemLock } from "./systemLock";
import type { TableRow } from "./tables/table_rows";
import { TaskConst } from "./task_const";
import {
  createTaskGroups,
  findTaskGroup,
  type TaskGroup,
  type TaskGroupName,
  type TaskGroups,
} from "./task_groups";

const { TaskState } = TaskConst;

type TaskId = number | string;

export interface BattlePassTask {
  taskId: number;
  poolId: number;
  status: RewardStatus;
}

const WATCH_AD_TEXT = "i18n_6009";
const CLAIM_TEXT = "i18n_267";

/** Order of the battle pass's tasks, by status. With the same status, daily tasks come before weekly ones. */
const STATUS_ORDER = [RewardStatus.CanRecevie, RewardStatus.UnDone, RewardStatus.HasRecevie];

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

/** Badges that trigger their event only when they change. */
type BadgeFlag =
  | "drawHeroWeekRedpoint"
  | "diamondDrawWeekRedpoint"
  | "celebrationRedpoint"
  | "linkageCardWeekRedpoint"
  | "linkageCardAchRedpoint"
  | "linkageCardTasksRedpoint";

/**
 * Data manager of the player's tasks: the current main task, the progress of all tasks, and the badges for
 * claimable rewards. Screens claim the rewards, and the resulting change in the record arrives here.
 */
export class GameDataTaskClass implements TaskGroups {
  /** The first main task whose reward isn't claimed yet. */
  mainTask: GameSimpleTask | undefined;
  /** The first available main task, claimed or not. */
  curMainTask: GameSimpleTask | undefined;
  /** Whether a main task has changed since the last notification. */
  mainTaskChanged = false;
  /** Number of kills by task ID, including those that the server hasn't reported yet. */
  clientTaskCnt: Record<TaskId, number> = {};
  /** Whether `initSubTasks` has succeeded. */
  initSubTasksFlag = false;

  // Available tasks, by group
  mainTasks: TaskGroup = {};
  dailyTasks: TaskGroup = {};
  shareTasks: TaskGroup = {};
  sevenWelfareTasks: TaskGroup = {};
  battlepassTasks: TaskGroup = {};
  drawHeroWeekTasks: TaskGroup = {};
  diamondDrawWeekTasks: TaskGroup = {};
  celebrationTasks: TaskGroup = {};
  linkageCardWeekTasks: TaskGroup = {};
  linkageCardAchTasks: TaskGroup = {};
  linkageCardTasks: TaskGroup = {};

  // Badges for claimable tasks
  dailyTaskRedpoint = false;
  /**
   * Whether a daily reward for watching an ad is available. Only reliable while `dailyTaskRedpoint` is false.
   */
  dailyTaskAdpoint = false;
  shareTaskRedpoint = false;
  /** By event ID. */
  sevenTaskRedpoint: Record<number, boolean> = {};
  bpDailyRedpoint = false;
  bpWeeklyRedpoint = false;
  drawHeroWeekRedpoint = false;
  diamondDrawWeekRedpoint = false;
  celebrationRedpoint = false;
  linkageCardWeekRedpoint = false;
  linkageCardAchRedpoint = false;
  linkageCardTasksRedpoint = false;

  // Changes in the record

  /** Updates that follow a change to a group's tasks. */
  private readonly updateByGroup: Record<TaskGroupName, () => void> = {
    mainTasks: () => this.updateMainTasks(),
    dailyTasks: () => this.updateDailyTaskBadges(),
    shareTasks: () => this.updateShare(),
    sevenWelfareTasks: () => this.updateSevenWelfare(),
    battlepassTasks: () => this.updateBattlePass(),
    drawHeroWeekTasks: () =>
      this.updateBadge("drawHeroWeekRedpoint", this.drawHeroWeekTasks, GameEventType.DRAW_HERO_WEEK_REDPOINT),
    diamondDrawWeekTasks: () =>
      this.updateBadge(
        "diamondDrawWeekRedpoint",
        this.diamondDrawWeekTasks,
        GameEventType.DIAMOND_DRAW_WEEK_REDPOINT,
      ),
    celebrationTasks: () =>
      this.updateBadge(
        "celebrationRedpoint",
        this.celebrationTasks,
        GameEventType.CELE_TASKS_RED_POINT,
        (id) => this.isInRunningCelebration(id),
      ),
    linkageCardWeekTasks: () => this.updateLinkageBadge("linkageCardWeekRedpoint", this.linkageCardWeekTasks),
    linkageCardAchTasks: () => this.updateLinkageBadge("linkageCardAchRedpoint", this.linkageCardAchTasks),
    linkageCardTasks: () => this.updateLinkageBadge("linkageCardTasksRedpoint", this.linkageCardTasks),
  };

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

  private onTaskUpdate(id: TaskId, task?: GameSimpleTask) {
    if (!SystemInfo.taskOptimize) return;
    this.onTaskChanged(id, task);
    if (SystemInfo.taskUpdateCountOnChange && task?.count === 1) {
      Notifier.trigger(GameEventType.TASK_COUNT_UPDATE, task);
    }
    const event = findLateEvent("SH_TASK_UPDATE");
    if (event) Notifier.trigger(event, { taskId: id, new_value: task });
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

  // Progress, reward and text of a task

  getTaskManager() {
    return getPlayerRecord().GameSimpleTaskManager;
  }

  getTaskConfigData() {
    return ConfigLoad.TaskConfigData;
  }

  /** Returns an available task; undefined if the player doesn't have it. */
  getTask(id: TaskId): GameSimpleTask | undefined {
    return this.getTaskManager().get(id);
  }

  /**
   * Returns the progress of a task: the higher one of the client's and the server's counts. The client only
   * counts kills, and its count is lower if the player has continued on another device.
   */
  getTaskCnt(id: TaskId) {
    return Math.max(this.clientTaskCnt[id] ?? 0, this.getTask(id)?.count ?? 0);
  }

  private getTargetCount(id: TaskId) {
    return this.getTaskConfigData().getField(id, "count") ?? 0;
  }

  /**
   * Whether the server has counted enough for the reward. The client's count may be ahead, but the server
   * refuses the reward until it has caught up.
   */
  isTaskCompleted(id: TaskId) {
    const task = this.getTask(id);
    return task !== undefined && task.count >= this.getTargetCount(id);
  }

  isTaskReceived(id: TaskId) {
    return Boolean(this.getTask(id)?.getReward);
  }

  isClaimable(id: TaskId) {
    return this.isTaskCompleted(id) && !this.isTaskReceived(id);
  }

  getDailyTaskState(id: TaskId) {
    if (this.isTaskReceived(id)) return TaskState.Received;
    return this.isTaskCompleted(id) ? TaskState.Completed : TaskState.Activated;
  }

  /** Whether the player gets rewards marked with an ad without watching one. */
  isFreeAd() {
    return ButtonEventInterface.getBtnAdStatus(FUNCID.DAILY_TASK).freeTag;
  }

  /** Returns the description of a task, followed by the progress if it takes more than one step. */
  getTaskDesc(id: TaskId, progress = true) {
    const desc = this.getTaskConfigData().getField(id, "desc");
    const key = desc === WATCH_AD_TEXT && SystemInfo.freedReceive ? CLAIM_TEXT : desc;
    if (!key) return "";
    const text = I18N.getCfgString(key);
    const target = this.getTargetCount(id);
    return progress && target !== 1 ? `${text}(${Math.min(this.getTaskCnt(id), target)}/${target})` : text;
  }

  // Whether a task is available

  isTaskUnlock(id: TaskId) {
    const key = this.getTaskConfigData().getField(id, "unlockSystemType");
    return !key || SystemLock.isUnlock(key);
  }

  isTaskUnlockByActId(id: TaskId) {
    const activity = this.getTaskConfigData().getField(id, "actId");
    return !activity || ActivityDataManager.isActOpenByActId(activity);
  }

  /**
   * Whether the task's activity is still running. Only checked for activities with a fixed start and end, and
   * only if `taskCheckTime` is on.
   */
  isTaskInTime(id: TaskId) {
    if (!SystemInfo.taskCheckTime) return true;
    const activity = ConfigLoad.ActivityConfigData.getOne(
      this.getTaskConfigData().getField(id, "actId") ?? 0,
    );
    return activity?.TimeType !== ActTimeType.BEGIN_END || isRunning(activity);
  }

  /** Whether an activity is running or, if given, one of its parts. */
  checkInTime(actId: number, actChildId?: number) {
    const { ActivitySubConfigData, ActivityConfigData } = ConfigLoad;
    return isRunning(
      actChildId ? ActivitySubConfigData.getOne(actChildId) : ActivityConfigData.getOne(actId),
    );
  }

  /** Whether a task is already shown this week. `showDay` is its first weekday; 1 is Monday. */
  checkShowDay({ showDay }: Pick<TableRow<"TaskConfigData">, "showDay">) {
    return (ServerTime.getDay() || 7) >= showDay;
  }

  // Main tasks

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

  /**
   * Finds the current main tasks. Searches the record, because the group changes task by task: it is empty for
   * a moment when the next task replaces the last one, and features that main tasks unlock would be locked.
   */
  private updateMainTasks() {
    this.curMainTask = findFirstTask(this.getMainTasks());
    this.updateTaskData();
  }

  /** Finds the first main task whose reward isn't claimed yet, in the whole record. */
  updateTaskData() {
    this.mainTask = findFirstTask(this.getMainTasks().filter((task) => !task.getReward));
  }

  private getMainTasks() {
    const tables = this.getTaskConfigData();
    return this.getTaskManager()
      .values()
      .filter((task) => tables.isMainTask(task.ID));
  }

  /** If the main task counts kills, counts a kill immediately, because the server reports it later. */
  onEvtEnemyDead() {
    const id = this.mainTask?.ID;
    if (!id || !this.getTaskConfigData().isKillEnemyCountTargetType(id)) return;
    this.clientTaskCnt[id] = this.getTaskCnt(id) + 1;
    Notifier.trigger(GameEventType.TASK_MAIN_UPDATE);
    Notifier.trigger(GameEventType.GUIDE_TRY_START);
  }

  // Daily tasks, and those of the battle pass

  /** Returns today's daily tasks, by ID. */
  getDailyTasks() {
    const daily = Object.entries(this.getTaskConfigData().getAllDailyTask());
    return Object.fromEntries(
      daily.filter(([id, task]) => this.isTaskUnlockByActId(id) && this.checkShowDay(task)),
    );
  }

  getBattlePassTaskList(): BattlePassTask[] {
    const list = Object.values(this.getTaskConfigData().getBattlepassTask())
      .filter(({ ID }) => this.getTask(ID))
      .map(({ ID, poolId }) => ({ taskId: ID, poolId, status: this.getRewardStatus(ID) }));
    const sortKey = ({ status, poolId }: BattlePassTask) =>
      STATUS_ORDER.indexOf(status) * 2 + (poolId === AppConst.BPTaskPoolID.DayTask ? 0 : 1);
    return list.sort((a, b) => sortKey(a) - sortKey(b) || b.taskId - a.taskId);
  }

  private getRewardStatus(id: TaskId) {
    if (this.isTaskReceived(id)) return RewardStatus.HasRecevie;
    return this.isTaskCompleted(id) ? RewardStatus.CanRecevie : RewardStatus.UnDone;
  }

  isBattlePassTask(id: TaskId) {
    return this.getTaskConfigData().isBattlepassTask(id);
  }

  // Badges

  private updateDailyTaskBadges() {
    this.dailyTaskRedpoint = false;
    this.dailyTaskAdpoint = false;
    for (const id of this.getClaimableIds(this.dailyTasks)) {
      const { actId = 0, actChildId, advertising } = this.getTaskConfigData().getOne(id) ?? {};
      if (actId && !this.checkInTime(actId, actChildId)) continue;
      if (!this.isTaskUnlock(id) || !this.isTaskInTime(id)) continue;
      if (advertising) this.dailyTaskAdpoint = true;
      else this.dailyTaskRedpoint = true;
      if (this.dailyTaskRedpoint) break;
    }
    Notifier.trigger(GameEventType.DAILY_TASK_REDPOINT);
  }

  private updateShare() {
    this.shareTaskRedpoint = this.getClaimableIds(this.shareTasks).length > 0;
    Notifier.trigger(GameEventType.SHARE_TASK_REDPOINT);
  }

  private updateSevenWelfare() {
    const events = this.getClaimableIds(this.sevenWelfareTasks).map((id) =>
      this.getTaskConfigData().getTaskActId(id),
    );
    this.sevenTaskRedpoint = Object.fromEntries(events.map((event) => [event, true]));
    Notifier.trigger(GameEventType.SEVENWELFARE_REDDOT_UPDATE);
  }

  private updateBattlePass() {
    const tables = this.getTaskConfigData();
    const pools = this.getClaimableIds(this.battlepassTasks).map((id) => tables.getField(id, "poolId"));
    const { DayTask, WeekTask } = AppConst.BPTaskPoolID;
    this.bpDailyRedpoint = pools.includes(DayTask);
    this.bpWeeklyRedpoint = pools.includes(WeekTask);
    Notifier.trigger(GameEventType.BATTLEPASS_REDDOT_UPDATE);
    Notifier.trigger(GameEventType.BATTLEPASS_TASK_UPDATE);
  }

  private updateLinkageBadge(flag: BadgeFlag, group: TaskGroup) {
    this.updateBadge(flag, group, GameEventType.LINKAGE_CARD_RED, (id) => this.needsNoAd(id));
  }

  private updateBadge(
    flag: BadgeFlag,
    group: TaskGroup,
    event: EventName,
    isRelevant = (_id: string) => true,
  ) {
    const isLit = this.getClaimableIds(group).some(isRelevant);
    if (this[flag] === isLit) return;
    this[flag] = isLit;
    Notifier.trigger(event);
  }

  private getClaimableIds(group: TaskGroup) {
    return Object.keys(group).filter((id) => this.isClaimable(id));
  }

  private isInRunningCelebration(id: string) {
    const part = this.getTaskConfigData().getField(id, "actChildId");
    return part === providers.getCelebrationPart() && this.needsNoAd(id);
  }

  private needsNoAd(id: string) {
    return !this.getTaskConfigData().getField(id, "advertising") || this.isFreeAd();
  }
}

/** Returns the task with the lowest ID, because main tasks follow one another in this order. */
function findFirstTask(tasks: GameSimpleTask[]) {
  return tasks.reduce<GameSimpleTask | undefined>(
    (first, task) => (first && first.ID <= task.ID ? first : task),
    undefined,
  );
}

function isRunning(activity?: { BeginTime: string; RunTime: number }) {
  if (!activity?.BeginTime || !activity.RunTime) return false;
  return GF.isOpenTimeByBeginRunTime(activity.BeginTime, activity.RunTime);
}

export const GameDataTask = new GameDataTaskClass();

providers.isMainQuestDone = (id) => GameDataTask.isMainTaskUnlock(id);

bus.setModule("GameDataTask", GameDataTask);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataTask: GameDataTaskClass;
  }
}
