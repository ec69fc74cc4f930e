import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { isOffered, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";

@regEvent("ShTaskData")
class ShTaskEvents {
  /** A task in the player's record has changed. Without `new_value`, it is no longer available. */
  SH_TASK_UPDATE: EventName<[change: { taskId: number | string; new_value?: GameSimpleTask }]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ShTaskEvents {}
}

/** The tasks of an event, with their badge and the event's time. */
export class ShTaskData {
  private startTime = 0;
  private endTime = 0;
  private tasks: TaskRow[] | undefined;

  constructor(
    readonly taskType: number,
    readonly activityId = 0,
    /** Key of the badge; "" for none. */
    readonly redDotType = "",
  ) {}

  init() {
    this.updateRedDot();
    Notifier.listen(GameEventType.SH_TASK_UPDATE, this.onTaskUpdate, this);
  }

  getTaskType(taskId: number | string) {
    return ConfigLoad.TaskConfigData.getTaskType(taskId);
  }

  getTaskList(): TaskRow[] {
    const tables = ConfigLoad.TaskConfigData;
    if (!tables) return [];
    this.tasks ??= Object.values(tables.getAll()).filter(({ ID }) => tables.isTaskType(ID, this.taskType));
    return this.tasks;
  }

  getTaskState(taskId: number) {
    return GameDataTask.getDailyTaskState(taskId);
  }

  isTaskRedDot() {
    return this.getTaskList().some((task) => isOffered(task) && GameDataTask.isClaimable(task.ID));
  }

  /** Start of the event in seconds. Without a date, it is the day of the account's creation. */
  get activityStartTime() {
    const begin = this.activity?.BeginTime;
    const createdAt = GameDataPlayer.getGamePlayer().timeManger.CreateTime;
    if (begin) this.startTime ||= ServerTime.getTimeStampByDate(begin);
    // The account's creation date is only known after the login.
    else if (createdAt)
      this.startTime ||= ServerTime.getOneDayStartTime(Timestamp.createWithS(createdAt)).sec;
    return this.startTime;
  }

  /** End of the event in seconds; 0 if it never runs, or if its start isn't known yet. */
  get activityEndTime() {
    const minutes = this.activity?.RunTime;
    if (minutes && this.activityStartTime) this.endTime ||= this.activityStartTime + 60 * minutes;
    return this.endTime;
  }

  isOpen() {
    return this.activityEndTime > ServerTime.getServerTime();
  }

  private get activity() {
    return ConfigLoad.ActivityConfigData.getOne(this.activityId);
  }

  private onTaskUpdate({ taskId }: { taskId: number | string }) {
    if (SystemInfo.taskOptimize && this.getTaskType(taskId) === this.taskType) this.updateRedDot();
  }

  private updateRedDot() {
    if (this.redDotType) RedDotSystem.getInstance().setRedDot(this.redDotType, this.isTaskRedDot());
  }
}
