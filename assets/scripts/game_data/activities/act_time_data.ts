import { Log } from "#scripts/client_core/reports/log";
import type { ActTime } from "#scripts/game_data/rules/event_times";
import { ActivityTimeState, type ActTimeType } from "#scripts/global/definitions/game_enums";
import { type ActivityRow, ConvertCfgToActTime, GetTimeCmpInfoWithActTime } from "./act_time_rules";

const TAG = "[ActTimeData]";
const TIME_FIELDS = ["timeType", "startTs", "duration", "interval", "endTs"] as const;

/** Times of an activity, shared by all code that uses them. */
export class ActTimeData implements ActTime {
  timeType: ActTimeType | undefined = undefined;
  startTs = 0;
  duration = 0;
  interval = 0;
  endTs = 0;

  constructor(readonly key: string) {}

  static getTimeKeyByCfg({ ActType, ID }: Pick<ActivityRow, "ActType" | "ID">) {
    return `${ActType}_${ID}`;
  }

  /**
   * Returns the times of a row. With `refresh`, calculates known times again, because they may depend on the
   * registration date, which only the login provides.
   */
  static createWithActConfig(row: ActivityRow, refresh = false) {
    const key = ActTimeData.getTimeKeyByCfg(row);
    const existing = G_TimeMap.get(key);
    if (existing) Log.w(TAG, "你创建了一个已经存在的 时间", key);
    const time = existing ?? createTime(key);
    if (!existing || refresh) time.initByActCfg(row);
    return time;
  }

  static createWithTime(key: string, values?: ActTime) {
    const time = G_TimeMap.get(key) ?? createTime(key);
    time.parse(values);
    return time;
  }

  static getActTimeData(key: string) {
    const time = G_TimeMap.get(key);
    if (!time) Log.w(TAG, "这个活动时间还没有创建", key);
    return time;
  }

  initByActCfg(row: ActivityRow) {
    this.parse(ConvertCfgToActTime(row));
  }

  /** Sets the given values and keeps the others. */
  parse(values: ActTime = {}) {
    for (const field of TIME_FIELDS)
      if (values[field] !== undefined) Object.assign(this, { [field]: values[field] });
  }

  getTimeCmpInfo(now?: number) {
    return GetTimeCmpInfoWithActTime(this, now);
  }

  isTimeOpen() {
    const { state } = this.getTimeCmpInfo();
    return state === ActivityTimeState.running || state === ActivityTimeState.looprest;
  }

  isActiviting() {
    return this.getTimeCmpInfo().state === ActivityTimeState.running;
  }
}

export const G_TimeMap = new Map<string, ActTimeData>();

function createTime(key: string) {
  const time = new ActTimeData(key);
  G_TimeMap.set(key, time);
  return time;
}
