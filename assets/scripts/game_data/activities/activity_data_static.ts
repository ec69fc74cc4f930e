import { ConfigLoad } from "../config_load";
import { SystemLock } from "../systemLock";
import { ActTimeData } from "./act_time_data";
import { ConvertCfgToActTime } from "./act_time_rules";

/** An activity as a class without instances. */
// biome-ignore lint/complexity/noStaticOnlyClass: activities inherit from it
export class ActivityDataStatic {
  static activityType = "";
  /** Unlock keys, all of which are required. */
  static locks: readonly string[] = [];
  /** Row in the activity table; 0 if there is none. */
  static actId = 0;

  // biome-ignore-start lint/complexity/noThisInStatic: each activity reads its own fields
  static isUnLock() {
    return this.locks.every((key) => SystemLock.isUnlock(key));
  }

  static getActivityTime(): ActTimeData | undefined {
    const row = ConfigLoad.ActivityConfigData.getOne(this.actId);
    return row && ActTimeData.createWithTime(ActTimeData.getTimeKeyByCfg(row), ConvertCfgToActTime(row));
  }

  static isOpen() {
    return this.isUnLock() && (this.getActivityTime()?.isTimeOpen() ?? true);
  }

  static canShowEntrance() {
    return this.isOpen();
  }
  // biome-ignore-end lint/complexity/noThisInStatic: each activity reads its own fields

  static isRed() {
    return false;
  }
}
