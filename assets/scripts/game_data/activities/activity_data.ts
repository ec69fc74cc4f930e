import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import "#scripts/client_core/time/time_scheduler";
import { ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { ConfigLoad } from "../config_load";
import { ActTimeData } from "./act_time_data";
import type { ActivityRow } from "./act_time_rules";
import { ActivityBase } from "./activity_base";

/** An activity with one row in the activity table, or with none. */
export abstract class ActivityData extends ActivityBase {
  /** Whether the activity was open at the last check. */
  isOpened = false;
  /** Whether a run was in progress at the last check. A repeating activity stays open between its runs. */
  isRunning = false;
  private actTime: ActTimeData | undefined = undefined;

  init() {
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onSystemUnLock, this);
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onTimeHourLy, this);
    Notifier.listen(FrameEvent.TIME_ZERO, this.onTimeZero, this);
  }

  initData() {
    this.actTime = undefined;
    this.initActTime();
    this.isOpened = this.isOpen();
    if (this.isOpened) this.isRunning = this.isRepeating() ? this.isActiviting() : true;
  }

  /**
   * Reads the activity's times. Those of activities for new players depend on the registration date, which
   * only the login provides.
   */
  initActTime(): ActTimeData | undefined {
    const row = this.activityType ? this.getActCfgByType() : undefined;
    if (row) this.actTime = ActTimeData.createWithActConfig(row, true);
    return this.actTime;
  }

  getActTimeData(): ActTimeData | undefined {
    const time = this.actTime ?? this.initActTime();
    if (!time) Log.w("[ActivityData]", "this time data is null", this.activityType);
    return time;
  }

  getActivityTime() {
    return this.getActTimeData();
  }

  getActCfgByType(type = this.activityType): ActivityRow | undefined {
    const rows = ConfigLoad.ActivityConfigData?.getCfgsByType(type) ?? [];
    return rows.toSorted((a, b) => a.ID - b.ID)[0];
  }

  isTimeOpen() {
    return this.getActTimeData()?.isTimeOpen() ?? true;
  }

  isActiviting() {
    return this.getActTimeData()?.isActiviting() ?? true;
  }

  isOpen() {
    return this.isgOpen() && this.isUnLock() && this.isTimeOpen();
  }

  canShowEntrance() {
    return this.isOpen();
  }

  isRed() {
    return false;
  }

  onTimeZero() {}

  /**
   * Calls `callback` when a season of the activity begins or ends. Screens then load their ranking again,
   * because each season has its own.
   */
  onSeasonChange(callback: () => unknown, owner: object) {
    const onChange = (type: string) => void (type === this.activityType && callback.call(owner));
    Notifier.listen(GameEventType.ACTIVITY_OPEN_STATE_UPDATE, onChange, owner);
  }

  checkActState() {
    if (this.isOpened !== this.isOpen()) {
      this.isOpened = !this.isOpened;
      this.notifyChange();
    }
    if (this.isOpened && this.isRepeating() && this.isRunning !== this.isActiviting()) {
      this.isRunning = !this.isRunning;
      this.notifyChange();
    }
  }

  private isRepeating() {
    return this.getActTimeData()?.timeType === ActTimeType.BEGIN_DURATION_LOOP;
  }

  private notifyChange() {
    this.onActOpenStateChange();
    Notifier.trigger(GameEventType.ACTIVITY_OPEN_STATE_UPDATE, this.activityType);
  }
}
