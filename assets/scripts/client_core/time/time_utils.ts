import { core } from "#scripts/client_core/modules/core_module";
import { getGlobalSetting } from "#scripts/client_core/modules/game_tables";
import { toTwoDigits } from "#scripts/client_core/modules/two_digits";
import { formatDate } from "./date_format";
import { ServerTime, toTimestamp } from "./server_time";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "./time_const";
import { TimeModuleCreate } from "./time_modules";
import { Timestamp } from "./time_type";
import { parseDateInZone, WallDate } from "./wall_date";

/** Seconds as a number or a string, or an instant. */
type Seconds = number | string | Timestamp | null | undefined;

/** Row of `GlobalConfigData` with the time of the daily reset, such as "4:00". */
const RESET_TIME_ROW = 3;

/** Returns whole seconds. Negative or invalid values count as 0. */
function toSeconds(value: Seconds) {
  const seconds = value instanceof Timestamp ? value.sec : Math.floor(Number(value));
  return Number.isFinite(seconds) ? Math.max(0, seconds) : 0;
}

/**
 * Splits a duration into days, and the remaining hours, minutes and seconds. `allHours` and `allMinutes` are
 * totals.
 */
function splitDuration(value: Seconds) {
  const seconds = toSeconds(value);
  const allMinutes = Math.floor(seconds / 60);
  const allHours = Math.floor(allMinutes / 60);
  return {
    days: Math.floor(allHours / 24),
    hours: allHours % 24,
    minutes: allMinutes % 60,
    seconds: seconds % 60,
    allHours,
    allMinutes,
  };
}

/** Formats durations and dates. Some methods return a text key with values, which labels translate. */
export class TimeUtilsClass extends TimeModuleCreate("TimeUtils") {
  /** Formats a duration as "102:05:09". */
  getFormatTime(value: Seconds) {
    const { allHours, minutes, seconds } = splitDuration(value);
    return [allHours, minutes, seconds].map(toTwoDigits).join(":");
  }

  /** Formats the minutes and seconds of a duration below an hour. */
  getFormatTime2(value: Seconds) {
    const { minutes, seconds } = splitDuration(value);
    return `${toTwoDigits(minutes)}:${toTwoDigits(seconds)}`;
  }

  /** Formats a duration in whole hours or, below one hour, in minutes and seconds. */
  getFormatTime3(value: Seconds) {
    const { allHours, allMinutes, seconds } = splitDuration(value);
    if (allHours > 0) return `${allHours}${core.I18N.getCfgString("i18n_732")}`;
    return `${toTwoDigits(allMinutes)}:${toTwoDigits(seconds)}`;
  }

  /** Formats a duration in days and hours, only hours, or only minutes. */
  getFormatTime4(value: Seconds) {
    const { days, hours, minutes } = splitDuration(value);
    if (days > 0) return `i18n_733(${days},${hours})`;
    if (hours > 0) return `i18n_734(${hours})`;
    return `i18n_735(${minutes || 1})`;
  }

  /** Formats a duration in its two largest units. Days are always shown with at least one hour. */
  getFormatTime5(value: Seconds) {
    const { days, hours } = splitDuration(value);
    if (days > 0) return `i18n_733(${days},${hours || 1})`;
    if (hours === 0) return this.getFormatTime2(value);
    // Round the total, because one hour and 59.5 minutes are two hours, not one hour and 60 minutes.
    const minutes = Math.ceil(toSeconds(value) / 60);
    return `i18n_736(${Math.floor(minutes / 60)},${minutes % 60})`;
  }

  getTimeHMS(value: Seconds) {
    return this.getFormatTime(value);
  }

  getTimeStampByDateStr(text: string, zone: number) {
    return parseDateInZone(text, zone);
  }

  /** Returns the time of the next daily reset, or of the next midnight, in milliseconds. */
  getResetTimeStamp(isAtMidnight = false) {
    if (isAtMidnight) return ServerTime.getTomorrowZeroTime().msec;
    const hour = Number(getGlobalSetting(RESET_TIME_ROW).split(":")[0]);
    const today = ServerTime.getCurDayHoursTime(hour);
    return (ServerTime.getHours() < hour ? today : today.addSec(TIME_ONE_DAY_SEC)).msec;
  }

  /**
   * Returns the time of the next Monday's reset in milliseconds. It starts a new week for items and rewards.
   */
  getWeekResetTimeStamp() {
    const reset = this.getResetTimeStamp();
    const today = ServerTime.getDay(new Timestamp(reset - TIME_ONE_DAY_MSEC)) || 7;
    return reset + (7 - today) * TIME_ONE_DAY_MSEC;
  }

  /** Whether a time, in seconds or milliseconds, is after the last daily reset of items, rewards and ads. */
  isSinceReset(time: number) {
    return toTimestamp(time).msec >= this.getResetTimeStamp() - TIME_ONE_DAY_MSEC;
  }

  /** Returns the date in a time zone. It is read-only. */
  getDate(instant: Timestamp, zone: number): Date {
    return new WallDate(instant, zone);
  }

  formatDate(format: string, date: Date, use24Hours = true) {
    return formatDate(format, date, use24Hours);
  }
}

export const TimeUtils = TimeUtilsClass.initInstance(TimeUtilsClass);

declare module "./time_modules" {
  interface TimeMembers {
    TimeUtils: TimeUtilsClass;
  }
}
