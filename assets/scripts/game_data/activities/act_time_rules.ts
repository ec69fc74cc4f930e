import { UserInfo } from "#scripts/client_core/phone/user_info";
import { LocalTime } from "#scripts/client_core/time/local_time";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ActivityTimeState, ActTimeType } from "#scripts/global/facts/game_enums";
import { ConfigLoad } from "../config_load";
import { gamePlayer } from "../late_managers";
import type { TableRow } from "../tables/table_rows";

export type ActivityRow = TableRow<"ActivityConfigData">;
type Schedule = Pick<ActivityRow, "TimeType" | "BeginTime" | "RunTime" | "RestTime">;

/** When something runs, in seconds. Whoever has such times of his own may compare them too. */
export interface ActTime {
  timeType?: ActTimeType;
  startTs?: number;
  duration?: number;
  /** The rest between two runs, or the grace after the only one. */
  interval?: number;
  endTs?: number;
}

export interface TimeCmpInfo {
  state: ActivityTimeState;
  /** Seconds until the state ends; after the end, since then. */
  leftTime: number;
  leftTimeStr: string;
  /** Which run of a loop this is, from 1, and when it began. */
  loopNum: number;
  loopStart: number;
  timeData: ActTime;
}

const TIME_ONE_MIN_SEC = 60;

/** Later than any clock shows. */
const FOR_EVER = 1e22;
const ALWAYS_LEFT = 999999999999;

/** Servers up to the number in the second row count from the date in the first, the others from their own opening. */
const FIRST_OPENING_ROW = 8000006;
const OLD_SERVERS_ROW = 8000008;

const { none, notstart, running, looprest, ended } = ActivityTimeState;

const runSeconds = (row: Schedule) => row.RunTime * TIME_ONE_MIN_SEC;
const restSeconds = (row: Schedule) => row.RestTime * TIME_ONE_MIN_SEC;

/** Since when the player has been here. Before the login that is now. */
function created() {
  const seconds = gamePlayer()?.timeManger?.CreateTime;
  return seconds ? Timestamp.createWithS(seconds) : LocalTime.nowTime();
}

function openingDay() {
  const { GlobalConfigData } = ConfigLoad;
  if (Number(UserInfo.serverId) <= GlobalConfigData.getInt(OLD_SERVERS_ROW))
    return ServerTime.getTimeStampByDate(GlobalConfigData.getOne(FIRST_OPENING_ROW)?.Value ?? "");
  const opened = gamePlayer().UgcManager.serverOpenTime;
  return ServerTime.getOneDayStartTime(new Timestamp(opened)).sec;
}

const converters: Partial<Record<number, (row: Schedule) => ActTime>> = {
  [ActTimeType.NONE]: () => ({ startTs: 0, duration: FOR_EVER, endTs: FOR_EVER }),

  /** It ends when a day ends for the player, wherever the server stands. */
  [ActTimeType.SEVEN_DAY]: (row) => {
    const since = created();
    const midnight = new Date(since.msec).setHours(0, 0, 0, 0);
    const duration = runSeconds(row);
    return { startTs: since.sec, duration, endTs: new Timestamp(midnight).sec + duration };
  },

  [ActTimeType.BEGIN_END]: (row) => {
    const startTs = ServerTime.getTimeStampByDate(row.BeginTime);
    const duration = runSeconds(row);
    return { startTs, duration, endTs: startTs + duration };
  },

  [ActTimeType.BEGIN_DURATION_LOOP]: (row) => ({
    startTs: ServerTime.getTimeStampByDate(row.BeginTime),
    duration: runSeconds(row),
    interval: restSeconds(row),
    endTs: -1,
  }),

  [ActTimeType.REGISTER]: (row) => {
    const startTs = created().sec;
    const duration = runSeconds(row);
    return { startTs, duration, endTs: startTs + duration };
  },

  [ActTimeType.SERVER_BEGIN_LOOP]: (row) => {
    const startTs = Math.floor(openingDay() + (Number(row.BeginTime) - 1) * TIME_ONE_DAY_SEC);
    const duration = runSeconds(row);
    return { startTs, duration, endTs: startTs + duration, interval: restSeconds(row) };
  },
};

/** Nothing for a row whose kind of time nobody knows. */
export function ConvertCfgToActTime(row: Schedule): ActTime | undefined {
  const timeType = row.TimeType as ActTimeType;
  const time = converters[timeType]?.(row);
  return time && { timeType, ...time };
}

export function GetTimeCmpInfoWithCfg(row: Schedule, now = ServerTime.getServerTime()) {
  return GetTimeCmpInfoWithActTime(ConvertCfgToActTime(row) ?? {}, now);
}

export function GetTimeCmpInfoWithActTime(time: ActTime, now = ServerTime.getServerTime()): TimeCmpInfo {
  const found = compare(time, now);
  return {
    loopNum: 0,
    loopStart: 0,
    ...found,
    leftTimeStr: leftText(time.timeType, found.leftTime),
    timeData: time,
  };
}

type Found = Pick<TimeCmpInfo, "state" | "leftTime"> & Partial<TimeCmpInfo>;

function compare(time: ActTime, now: number): Found {
  const { timeType, startTs = 0, endTs = 0, interval = 0 } = time;
  switch (timeType) {
    case ActTimeType.NONE:
      return { state: running, leftTime: ALWAYS_LEFT };
    case ActTimeType.BEGIN_DURATION_LOOP:
      return compareLoop(time, now);
    case ActTimeType.SEVEN_DAY:
    case ActTimeType.BEGIN_END:
    case ActTimeType.REGISTER:
    case ActTimeType.SERVER_BEGIN_LOOP: {
      if (startTs > now) return { state: notstart, leftTime: startTs - now };
      if (now <= endTs) return { state: running, leftTime: endTs - now };
      const hasGrace = timeType === ActTimeType.SERVER_BEGIN_LOOP;
      return { state: ended, leftTime: hasGrace ? endTs + interval - now : now - endTs };
    }
    default:
      return { state: none, leftTime: endTs - now };
  }
}

function compareLoop({ startTs = 0, duration = 0, interval = 0, endTs = 0 }: ActTime, now: number): Found {
  const period = duration + interval;
  // Without a length, or a date that can be read, nothing ever runs.
  if (!(period > 0) || Number.isNaN(startTs)) return { state: none, leftTime: endTs - now };
  const loopNum = startTs < now ? Math.ceil((now - startTs) / period) : 0;
  const loopStart = loopNum > 0 ? startTs + (loopNum - 1) * period : startTs;
  const runEnd = loopStart + duration;
  const loop = { loopNum, loopStart };
  if (loopStart > now) return { ...loop, state: notstart, leftTime: loopStart - now };
  if (runEnd > now) return { ...loop, state: running, leftTime: runEnd - now };
  return { ...loop, state: looprest, leftTime: runEnd + interval - now };
}

const UNITS = [
  { seconds: TIME_ONE_DAY_SEC, text: "i18n_1074" },
  { seconds: TIME_ONE_HOUR_SEC, text: "i18n_734" },
  { seconds: TIME_ONE_MIN_SEC, text: "i18n_735" },
  { seconds: 1, text: "i18n_746" },
];

function leftText(timeType: ActTimeType | undefined, left: number) {
  if (timeType === ActTimeType.NONE) return "";
  const isPersonal = timeType === ActTimeType.SEVEN_DAY || timeType === ActTimeType.REGISTER;
  if (!isPersonal) return TimeUtils.getFormatTime(left);
  const unit = UNITS.find(({ seconds }) => left >= seconds);
  return unit && left > 0 ? `${unit.text}(${Math.floor(left / unit.seconds)})` : "";
}
