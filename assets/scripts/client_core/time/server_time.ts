import { clock } from "#engine/clock";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { formatDate } from "./date_format";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC, TIME_ONE_SEC } from "./time_const";
import { TimeModuleCreate } from "./time_modules";
import { Timestamp } from "./time_type";
import { parseDateInZone, WallDate } from "./wall_date";

/** Default time zone, in hours east of UTC. */
const DEFAULT_ZONE = -5;
/** Larger numbers are milliseconds: as seconds they would be thousands of years ahead. */
const MAX_SECONDS = 1e11;

const isZone = (zone: unknown): zone is number => Number.isFinite(zone);
/** Converts seconds or milliseconds to a timestamp. The two are told apart by their size. */
export const toTimestamp = (time: number) => new Timestamp(time > MAX_SECONDS ? time : time * TIME_ONE_SEC);

/** The server's clock. Its time and its days decide when anything opens, ends or is reset. */
export class ServerTimeClass extends TimeModuleCreate("Server") {
  /** Server time minus device time in milliseconds. */
  _delta = 0;
  /** Time zone from the login, in hours east of UTC. */
  _timeZoneID: number | undefined = undefined;

  get TimeZoneID() {
    if (this._timeZoneID !== undefined) return this._timeZoneID;
    return isZone(SystemInfo.useTimeZone) ? SystemInfo.useTimeZone : DEFAULT_ZONE;
  }

  /** Sets the clock after a login. Each heartbeat corrects it afterwards. */
  init(serverMilliseconds: number) {
    this.setime(serverMilliseconds);
    Notifier.listen(FrameEvent.HEAD_BEAT, this.onHeadBeat, this);
  }

  setime(serverMilliseconds: number) {
    this._delta = serverMilliseconds - clock.now();
    this.logD("server time ", serverMilliseconds);
  }

  onHeadBeat(response: { ServerTs?: number }) {
    if (response.ServerTs) this.setime(response.ServerTs);
  }

  setTimeZoneID(zone: unknown) {
    if (isZone(zone)) this._timeZoneID = zone;
  }

  getTimezoneOffset() {
    return Timestamp.createWithS(-this.TimeZoneID * TIME_ONE_HOUR_SEC);
  }

  getServerTimeMS() {
    return clock.now() + this._delta;
  }

  getServerTime() {
    return Math.trunc(this.getServerTimeMS() / TIME_ONE_SEC);
  }

  nowTime() {
    return new Timestamp(this.getServerTimeMS());
  }

  getTime() {
    return this.nowTime();
  }

  /** Returns the time `hour` hours after midnight, on the day of `instant` in a time zone. */
  getOneDayHoursTime(hour: number, instant = this.nowTime(), zone = this.TimeZoneID) {
    const { sec } = instant;
    const sinceMidnight = (sec + zone * TIME_ONE_HOUR_SEC) % TIME_ONE_DAY_SEC;
    return Timestamp.createWithS(sec - sinceMidnight + hour * TIME_ONE_HOUR_SEC);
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
    return this.getCurDayStartTime().addSec(TIME_ONE_DAY_SEC - 1);
  }

  getTomorrowZeroTime() {
    return this.getCurDayStartTime().addSec(TIME_ONE_DAY_SEC);
  }

  /** Returns the start of a day in this week, from 1 for Monday to 7 for Sunday. */
  getWeekDayZeroTime(weekday: number) {
    const today = this.getDay() || 7;
    return this.getCurDayStartTime().addSec((weekday - today) * TIME_ONE_DAY_SEC);
  }

  getHours(instant?: Timestamp) {
    return this.getDate(instant).getHours();
  }

  getMinutes(instant?: Timestamp) {
    return this.getDate(instant).getMinutes();
  }

  /** Returns the day of the week; 0 is Sunday. */
  getDay(instant?: Timestamp) {
    return this.getDate(instant).getDay();
  }

  /** Returns the date in the server's time zone. It is read-only, see `WallDate`. */
  getDate(instant = this.nowTime()): Date {
    return new WallDate(instant, this.TimeZoneID);
  }

  /**
   * Converts a date string from the tables, such as "2023-04-06 05:00:00", to a Unix timestamp in seconds.
   */
  getTimeStampByDate(text: string) {
    return parseDateInZone(text, this.TimeZoneID).sec;
  }

  formatTime(format: string, instant?: Timestamp, use24Hours = true) {
    return formatDate(format, this.getDate(instant), use24Hours);
  }

  /** Returns the seconds left until a time. */
  getDisSeconds(seconds: number) {
    return Math.max(0, seconds - this.getServerTime());
  }

  /** Returns the number of calendar days between two instants, in any order. `other` defaults to now. */
  getDiffDays(instant: Timestamp, other?: Timestamp) {
    const seconds = this.getOneDayStartTime(instant).sec - this.getOneDayStartTime(other).sec;
    return Math.floor(Math.abs(seconds) / TIME_ONE_DAY_SEC);
  }

  /**
   * Whether two times are on the same day. Each is in seconds or milliseconds. The second one defaults to
   * today.
   */
  isSameDayStampS(time: number, other?: number) {
    return this.getDiffDays(toTimestamp(time), other ? toTimestamp(other) : undefined) === 0;
  }

  /** Returns the start of the next month. */
  getNextMountFirstDay() {
    const today = this.getDate();
    const next = today.getMonth() + 1;
    const [year, month] = next === 12 ? [today.getFullYear() + 1, 1] : [today.getFullYear(), next + 1];
    return parseDateInZone(`${year}-${month}-1 00:00:00`, this.TimeZoneID);
  }

  getUTCTimeZone() {
    return `UTC${this.TimeZoneID}`;
  }
}

@regEvent("TIME_SERVER")
class ServerTimeEvents {
  HEAD_BEAT: EventName<[answer: { ServerTs?: number }]>;
}

export const ServerTime = ServerTimeClass.initInstance(ServerTimeClass);

declare module "./time_modules" {
  interface TimeMembers {
    Server: ServerTimeClass;
  }
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ServerTimeEvents {}
}
