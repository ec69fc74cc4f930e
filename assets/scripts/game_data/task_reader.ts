import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { ActTimeType, FUNCID, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { ActivityDataManager } from "./activities/activity_data_manager";
import { ButtonEventInterface } from "./button_event_behavior";
import { ConfigLoad } from "./config_load";
import { getPlayerRecord } from "./own_record";
import { SystemLock } from "./systemLock";
import type { TableRow } from "./tables/table_rows";
import { TaskConst } from "./task_const";

export type TaskId = number | string;

export interface BattlePassTask {
  taskId: number;
  poolId: number;
  status: RewardStatus;
}

const { TaskState } = TaskConst;

const WATCH_AD_TEXT = "i18n_6009";
const CLAIM_TEXT = "i18n_267";

/** Order of the battle pass's tasks, by status. With the same status, daily tasks come before weekly ones. */
const STATUS_ORDER = [RewardStatus.CanRecevie, RewardStatus.UnDone, RewardStatus.HasRecevie];

/** Reads the player's tasks: their progress and state, their texts, and whether they are available. */
export class TaskReader {
  /** Number of kills by task ID, including those that the server hasn't reported yet. */
  clientTaskCnt: Record<TaskId, number> = {};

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

  /** Returns the description of a task, followed by the progress if it takes more than one step. */
  getTaskDesc(id: TaskId, progress = true) {
    const desc = this.getTaskConfigData().getField(id, "desc");
    const key = desc === WATCH_AD_TEXT && SystemInfo.freedReceive ? CLAIM_TEXT : desc;
    if (!key) return "";
    const text = I18N.getCfgString(key);
    const target = this.getTargetCount(id);
    return progress && target !== 1 ? `${text}(${Math.min(this.getTaskCnt(id), target)}/${target})` : text;
  }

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

  isBattlePassTask(id: TaskId) {
    return this.getTaskConfigData().isBattlepassTask(id);
  }

  /** Whether the player gets rewards marked with an ad without watching one. */
  isFreeAd() {
    return ButtonEventInterface.getBtnAdStatus(FUNCID.DAILY_TASK).freeTag;
  }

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

  protected getTargetCount(id: TaskId) {
    return this.getTaskConfigData().getField(id, "count") ?? 0;
  }

  private getRewardStatus(id: TaskId) {
    if (this.isTaskReceived(id)) return RewardStatus.HasRecevie;
    return this.isTaskCompleted(id) ? RewardStatus.CanRecevie : RewardStatus.UnDone;
  }
}

function isRunning(activity?: { BeginTime: string; RunTime: number }) {
  if (!activity?.BeginTime || !activity.RunTime) return false;
  return GF.isOpenTimeByBeginRunTime(activity.BeginTime, activity.RunTime);
}
