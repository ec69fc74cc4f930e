import { ConfigLoad } from "../config_load";
import { SystemLock } from "../systemLock";

/** What must hold for an activity whatever the clock says. */
export abstract class ActivityGates {
  /** Its `ActType`; "" for one without a row in the activity table. */
  activityType = "";
  /** The unlock key; "" for none. */
  lock = "";
  /** The setting that switches it on; 0 for none. */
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

  /** Tells the others when it has opened or closed since the last look. */
  abstract checkActState(): void;

  abstract onActOpenStateChange(): void;
}
