import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { TimeScheduler } from "#scripts/client_core/time/time_scheduler";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";

const createTimestamp = (iso: string) => Timestamp.createWithMS(Date.parse(`${iso}Z`));
const toIsoText = (instant: Timestamp) => new Date(instant.msec).toISOString().slice(0, 19);

const deviceZone = process.env.TZ;
let clock: ReturnType<typeof installFakeClock>;

/** Sets the device's clock to this time. */
function setClock(time: string) {
  clock?.restore();
  clock = installFakeClock(createTimestamp(time).msec);
}

beforeEach(() => {
  setClock("2024-01-01T03:00:00");
  I18N.langCfg = new Map([
    ["i18n_732", "Hours"],
    ["i18n_8001811", "AM"],
    ["i18n_8001812", "PM"],
  ]);
});

afterEach(() => {
  clock.restore();
  vi.restoreAllMocks();
  process.env.TZ = deviceZone;
  ServerTime._delta = 0;
  ServerTime._timeZoneID = undefined;
  SystemInfo.useTimeZone = -5;
});

describe("the server's clock", () => {
  it("follows the login and every heartbeat that contains a time", () => {
    ServerTime.init(createTimestamp("2024-01-01T04:00:00.900").msec);
    expect(ServerTime.getServerTime()).toBe(createTimestamp("2024-01-01T04:00:00").sec);
    expect(ServerTime.getDisSeconds(createTimestamp("2024-01-01T04:00:10").sec)).toBe(10);
    expect(ServerTime.getDisSeconds(createTimestamp("2024-01-01T03:00:00").sec)).toBe(0);
    Notifier.trigger(FrameEvent.HEAD_BEAT, { ServerTs: 0 });
    expect(ServerTime._delta).toBe(3_600_900);
    Notifier.trigger(FrameEvent.HEAD_BEAT, { ServerTs: createTimestamp("2024-01-01T03:00:05").msec });
    expect(ServerTime._delta).toBe(5000);
  });

  it("takes its zone from the login, then from the settings", () => {
    expect(ServerTime.getUTCTimeZone()).toBe("UTC-5");
    SystemInfo.useTimeZone = 3;
    expect(ServerTime.TimeZoneID).toBe(3);
    ServerTime.setTimeZoneID(8);
    ServerTime.setTimeZoneID("9");
    expect(ServerTime.getUTCTimeZone()).toBe("UTC8");
    expect(ServerTime.getTimezoneOffset().sec).toBe(-8 * 3600);
  });

  it.each(["Asia/Shanghai", "America/New_York", "UTC"])("knows its days on a device in %s", (zone) => {
    process.env.TZ = zone;
    expect(toIsoText(ServerTime.getOneDayStartTime())).toBe("2023-12-31T05:00:00");
    expect(ServerTime.getHours()).toBe(22);
    expect(ServerTime.getMinutes()).toBe(0);
    expect(ServerTime.getDay()).toBe(0);
    expect(toIsoText(ServerTime.getCurDayEndTime())).toBe("2024-01-01T04:59:59");
    // In the server's time zone it is still Sunday, the last day of the week.
    expect(toIsoText(ServerTime.getWeekDayZeroTime(1))).toBe("2023-12-25T05:00:00");
    expect(toIsoText(ServerTime.getWeekDayZeroTime(7))).toBe("2023-12-31T05:00:00");
    expect(toIsoText(ServerTime.getNextMountFirstDay())).toBe("2024-01-01T05:00:00");
    expect(ServerTime.getTimeStampByDate("2024-01-01 00:00:00")).toBe(
      createTimestamp("2024-01-01T05:00:00").sec,
    );
    // Devices in New York have daylight saving time, but the server doesn't.
    expect(ServerTime.getTimeStampByDate("2024-03-10 02:30:00")).toBe(
      createTimestamp("2024-03-10T07:30:00").sec,
    );
    expect(ServerTime.formatTime("YYYY-MM-DD hh:mm:ss", createTimestamp("2024-07-04T16:05:09"))).toBe(
      "2024-07-04 11:05:09",
    );
  });

  it("compares days, whether in seconds or milliseconds", () => {
    const noon = createTimestamp("2023-12-31T17:00:00");
    expect(ServerTime.isSameDayStampS(noon.msec, noon.sec)).toBe(true);
    expect(ServerTime.isSameDayStampS(noon.sec)).toBe(true);
    expect(ServerTime.isSameDayStampS(createTimestamp("2024-01-01T05:00:00").sec)).toBe(false);
    expect(ServerTime.getDiffDays(createTimestamp("2023-12-29T04:59:59"))).toBe(3);
    expect(ServerTime.getDiffDays(createTimestamp("2024-01-02T05:00:00"), noon)).toBe(2);
  });

  it("returns read-only dates", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const date = ServerTime.getDate();
    date.setHours(1);
    expect(error).toHaveBeenCalledTimes(3);
    expect(date.getTime()).toBe(0);
    expect(date.getHours()).toBe(22);
    expect(date.getFullYear()).toBe(2023);
    expect(error).toHaveBeenCalledTimes(4);
  });
});

it("the device's days follow its time zone and daylight saving time", () => {
  process.env.TZ = "Asia/Shanghai";
  expect(LocalTime.TimeZoneID).toBe(8);
  expect(toIsoText(LocalTime.getCurDayStartTime())).toBe("2023-12-31T16:00:00");
  expect(toIsoText(LocalTime.getTimeStampByDateStr("2024-01-01 11:00:00.5"))).toBe("2024-01-01T03:00:00");
  expect(LocalTime.formatTime("MM-DD hh:mm")).toBe("01-01 11:00");
  // Daylight saving time begins, so this day has 23 hours.
  process.env.TZ = "Europe/Berlin";
  setClock("2024-03-31T10:00:00");
  expect(toIsoText(LocalTime.getCurDayEndTime())).toBe("2024-03-31T21:59:59");
});

it.each([
  ["getFormatTime", 3725, "01:02:05"],
  ["getFormatTime", TIME_ONE_DAY_SEC - 1, "23:59:59"],
  ["getFormatTime", 100 * 3600, "100:00:00"],
  ["getFormatTime", -5, "00:00:00"],
  ["getFormatTime2", 3725, "02:05"],
  ["getFormatTime3", 3725, "1Hours"],
  ["getFormatTime3", "59", "00:59"],
  ["getFormatTime4", 90_000, "i18n_733(1,1)"],
  ["getFormatTime4", Timestamp.createWithS(7300), "i18n_734(2)"],
  ["getFormatTime4", 30, "i18n_735(1)"],
  ["getFormatTime5", TIME_ONE_DAY_SEC, "i18n_733(1,1)"],
  ["getFormatTime5", 3660, "i18n_736(1,1)"],
  ["getFormatTime5", 7199, "i18n_736(2,0)"],
  ["getFormatTime5", 61, "01:01"],
  ["getTimeHMS", 360_000, "100:00:00"],
  ["getTimeHMS", "soon", "00:00:00"],
] as const)("%s of %s is %s", (format, value, text) => {
  expect(TimeUtils[format](value as number)).toBe(text);
});

it.each([
  ["hh:mm", true, "15:07"],
  ["hh:mm", false, "03:07PM"],
  ["tt h:mm", true, "PM 3:07"],
  ["YYMMDD", true, "240305"],
  ["M/D h:m:s.SS", true, "3/5 15:7:9.40"],
  // Each token is replaced once.
  ["DD DD", true, "05 5D"],
])("the pattern %s with the 24-hour clock %s results in %s", (pattern, use24Hours, text) => {
  const date = TimeUtils.getDate(createTimestamp("2024-03-05T15:07:09.040"), 0);
  expect(TimeUtils.formatDate(pattern, date, use24Hours)).toBe(text);
});

it("noon and midnight are 12 on the 12-hour clock", () => {
  const formatHour = (time: string) =>
    TimeUtils.formatDate("h tt", TimeUtils.getDate(createTimestamp(time), 0));
  expect(formatHour("2024-03-05T00:30:00")).toBe("12 AM");
  expect(formatHour("2024-03-05T12:30:00")).toBe("12 PM");
});

it("the daily reset takes place at the hour set in the tables", () => {
  vi.stubGlobal("ConfigLoad", { GlobalConfigData: { getField: (id: number) => (id === 3 ? "4:00" : "") } });
  const getReset = () => toIsoText(Timestamp.createWithMS(TimeUtils.getResetTimeStamp()));
  setClock("2024-01-01T08:59:00");
  expect(getReset()).toBe("2024-01-01T09:00:00");
  setClock("2024-01-01T09:00:00");
  expect(getReset()).toBe("2024-01-02T09:00:00");
  expect(toIsoText(Timestamp.createWithMS(TimeUtils.getResetTimeStamp(true)))).toBe("2024-01-02T05:00:00");
  // The current day is still Monday, because it lasts until the next reset.
  const getWeekReset = () => toIsoText(Timestamp.createWithMS(TimeUtils.getWeekResetTimeStamp()));
  const evening = createTimestamp("2024-01-02T04:00:00").msec;
  const morning = createTimestamp("2024-01-01T08:59:59").sec;
  expect(getWeekReset()).toBe("2024-01-08T09:00:00");
  expect(TimeUtils.isSinceReset(evening)).toBe(true);
  expect(TimeUtils.isSinceReset(morning)).toBe(false);
  setClock("2024-01-08T08:59:59");
  expect(getWeekReset()).toBe("2024-01-08T09:00:00");
  vi.unstubAllGlobals();
});

it("new hours and new days are reported once", () => {
  const notifications: string[] = [];
  const owner = {};
  Notifier.listen(FrameEvent.TIME_HOURLY, () => notifications.push("hour"), owner);
  Notifier.listen(FrameEvent.TIME_ZERO, () => notifications.push("day"), owner);
  const getNotificationsAfter = (seconds: number) => {
    clock.advance(seconds * 1000);
    scheduler.step(1);
    return notifications.splice(0);
  };
  setClock("2024-01-01T03:59:59");
  TimeScheduler.init();
  TimeScheduler.init();
  expect(getNotificationsAfter(1)).toEqual([]);
  expect(getNotificationsAfter(1)).toEqual(["hour"]);
  // A heartbeat corrects the clock.
  expect(getNotificationsAfter(-1)).toEqual([]);
  expect(getNotificationsAfter(1)).toEqual([]);
  expect(getNotificationsAfter(3600)).toEqual(["hour", "day"]);
  // The app was asleep for two days.
  expect(getNotificationsAfter(2 * TIME_ONE_DAY_SEC)).toEqual(["hour", "day"]);
  // The device's clock was ahead, so everything that seemed to have ended is checked again.
  expect(getNotificationsAfter(-2 * TIME_ONE_DAY_SEC)).toEqual(["hour"]);
  Notifier.ignoreScope(owner);
  scheduler.unscheduleAll(TimeScheduler);
});
