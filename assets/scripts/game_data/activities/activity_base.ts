import { ConfigLoad } from "../config_load";
import { SystemLock } from "../systemLock";

/** Base class of activities: the conditions that don't depend on time. */
export abstract class ActivityBase {
  /** `ActType` of the activity; "" without a row in the activity table. */
  activityType = "";
  /** Unlock key; "" if there is none. */
  lock = "";
  /** Row of `GlobalConfigData` that enables the activity; 0 if there is none. */
  gOpenId = 0;

  isgOpen() {
    return this.gOpenId === 0 || Boolean(Number(ConfigLoad.GlobalConfigData.getOne(this.gOpenId)?.Value));
  }

  isUnLock() {
    return this.lock === "" || SystemLock.isUnlock(this.lock);
  }

  onSystemUnLock() {
    this.checkActState();
  }

  onTimeHourLy() {
    this.checkActState();
  }

  /** Triggers `ACTIVITY_OPEN_STATE_UPDATE` if the activity has opened or closed since the last check. */
  abstract checkActState(): void;

  abstract onActOpenStateChange(): void;
}
