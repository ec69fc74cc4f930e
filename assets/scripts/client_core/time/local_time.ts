import { clock } from "#engine/clock";
import { formatDate } from "./date_format";
import { TIME_ONE_MIN_MSEC } from "./time_const";
import { TimeModuleCreate } from "./time_modules";
import { Timestamp } from "./time_type";
import { parseLocalDate } from "./wall_date";

/** The device's own time and days, for anything that only concerns this device. */
export class LocalTimeClass extends TimeModuleCreate("Local") {
  private readonly stopwatches = new Map<string, number>();

  /** Hours east of UTC. */
  get TimeZoneID() {
    return -this.getDate().getTimezoneOffset() / 60;
  }

  getTime() {
    return new Timestamp(clock.now());
  }

  nowTime() {
    return this.getTime();
  }

  getTimezoneOffset() {
    return new Timestamp(this.getDate().getTimezoneOffset() * TIME_ONE_MIN_MSEC);
  }

  getDate(instant = this.getTime()) {
    return new Date(instant.msec);
  }

  getDateByDateStr(text: string) {
    return parseLocalDate(text);
  }

  getTimeStampByDateStr(text: string) {
    return new Timestamp(parseLocalDate(text).getTime());
  }

  getOneDayHoursTime(hour: number, instant?: Timestamp) {
    return new Timestamp(this.getDate(instant).setHours(hour, 0, 0, 0));
  }

  getOneDayStartTime(instant?: Timestamp) {
    return this.getOneDayHoursTime(0, instant);
  }

  getCurDayStartTime() {
    return this.getOneDayStartTime();
  }

  getCurDayHoursTime(hour: number) {
    return this.getOneDayHoursTime(hour);
  }

  getCurDayEndTime() {
    return this.getTomorrowZeroTime().subSec(1);
  }

  /** Returns the start of tomorrow. Doesn't add 24 hours to today's, because some days have 23 or 25. */
  getTomorrowZeroTime() {
    return new Timestamp(this.getDate().setHours(24, 0, 0, 0));
  }

  formatTime(format: string, instant?: Timestamp, use24Hours = true) {
    return formatDate(format, this.getDate(instant), use24Hours);
  }

  /** Starts a stopwatch for debugging. */
  timeBegin(...tags: unknown[]) {
    if (DEBUG_MODEL) this.stopwatches.set(tags.join(" "), clock.steady());
  }

  /** Returns and logs the milliseconds on a stopwatch, -1 if it isn't running. */
  timeEnd(...tags: unknown[]) {
    const key = tags.join(" ");
    const begun = this.stopwatches.get(key);
    if (begun === undefined) return -1;
    this.stopwatches.delete(key);
    const passedMs = Math.round(clock.steady() - begun);
    this.logD("<TIMER>", key, ", 耗时", passedMs, "ms");
    return passedMs;
  }
}

export const LocalTime = LocalTimeClass.initInstance(LocalTimeClass);

declare module "./time_modules" {
  interface TimeMembers {
    Local: LocalTimeClass;
  }
}
