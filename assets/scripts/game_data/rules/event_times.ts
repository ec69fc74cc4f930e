import { TIME_ONE_DAY_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import { ActivityTimeState, ActTimeType } from "#scripts/global/facts/game_enums";
import type { GlobalConfigData } from "../tables/global_config_data";
import type { TableRow } from "../tables/table_rows";

type ActivityRow = TableRow<"ActivityConfigData">;
export type Schedule = Pick<ActivityRow, "TimeType" | "BeginTime" | "RunTime" | "RestTime">;

/** When something runs, in seconds. Whoever has such times of his own may compare them too. */
export interface ActTime {
  timeType?: ActTimeType;
  startTs?: number;
  duration?: number;
  /** The rest between two runs, or the grace after the only one. */
  interval?: number;
  endTs?: number;
}

/** What the times of an event depend on besides its row, in seconds. Read only where a row asks for it. */
export interface EventCalendar {
  /** Since when the player has been here. */
  readonly created: number;
  /** When that day began where the player is. */
  readonly firstMidnight: number;
  readonly serverId: number;
  /** When the day began on which that server opened. */
  readonly openingDay: number;
  readonly settings: GlobalConfigData;
  /** Reads a date of the tables. */
  timeOf(date: string): number;
}

export interface EventMoment {
  state: ActivityTimeState;
  /** Seconds until the state ends; after the end, since then. */
  leftTime: number;
  /** Which run of a loop this is, from 1, and when it began. */
  loopNum: number;
  loopStart: number;
}

/** Servers up to the number in the second row count from the date in the first, the others from their own opening. */
const [FIRST_OPENING, OLD_SERVERS] = [8000006, 8000008];

/** Later than any clock shows. */
const FOR_EVER = 1e22;
const ALWAYS_LEFT = 999999999999;

const { none, notstart, running, looprest, ended } = ActivityTimeState;

const runSeconds = (row: Schedule) => row.RunTime * TIME_ONE_MIN_SEC;
const restSeconds = (row: Schedule) => row.RestTime * TIME_ONE_MIN_SEC;

function firstDay({ serverId, openingDay, settings, timeOf }: EventCalendar) {
  return serverId <= settings.getInt(OLD_SERVERS) ? timeOf(settings.getString(FIRST_OPENING)) : openingDay;
}

function once(startTs: number, duration: number, countedFrom = startTs): ActTime {
  return { startTs, duration, endTs: countedFrom + duration };
}

const readers: Partial<Record<number, (row: Schedule, calendar: EventCalendar) => ActTime>> = {
  [ActTimeType.NONE]: () => ({ startTs: 0, duration: FOR_EVER, endTs: FOR_EVER }),
  /** It ends when a day ends for the player, wherever the server stands. */
  [ActTimeType.SEVEN_DAY]: (row, { created, firstMidnight }) => once(created, runSeconds(row), firstMidnight),
  [ActTimeType.BEGIN_END]: (row, { timeOf }) => once(timeOf(row.BeginTime), runSeconds(row)),
  [ActTimeType.BEGIN_DURATION_LOOP]: (row, { timeOf }) => ({
    startTs: timeOf(row.BeginTime),
    duration: runSeconds(row),
    interval: restSeconds(row),
    endTs: -1,
  }),
  [ActTimeType.REGISTER]: (row, { created }) => once(created, runSeconds(row)),
  [ActTimeType.SERVER_BEGIN_LOOP]: (row, calendar) => ({
    ...once(Math.floor(firstDay(calendar) + (Number(row.BeginTime) - 1) * TIME_ONE_DAY_SEC), runSeconds(row)),
    interval: restSeconds(row),
  }),
};

/** Nothing for a row whose kind of time nobody knows. */
export function timesOf(row: Schedule, calendar: EventCalendar): ActTime | undefined {
  const timeType = row.TimeType as ActTimeType;
  const time = readers[timeType]?.(row, calendar);
  return time && { timeType, ...time };
}

/** Where an event stands at a moment. */
export function momentOf(time: ActTime, now: number): EventMoment {
  return { loopNum: 0, loopStart: 0, ...compare(time, now) };
}

export const isRunning = ({ state }: EventMoment) => state === running;

/** Tells the runs of an event apart: in each of them the player begins anew. */
export function editionOf(row: Pick<ActivityRow, "TimeType" | "Version">, { loopStart }: EventMoment) {
  return row.TimeType === ActTimeType.BEGIN_DURATION_LOOP ? loopStart : Number(row.Version);
}

/**
 * Whether two first seconds are those of the same run. Where dates lie hangs on the server's zone: after a move the run
 * goes on.
 */
export const isSameRun = (start: number, other: number) => Math.abs(start - other) < TIME_ONE_DAY_SEC;

export const isSameEdition = ({ TimeType }: Pick<ActivityRow, "TimeType">, edition: number, other: number) =>
  TimeType === ActTimeType.BEGIN_DURATION_LOOP ? isSameRun(edition, other) : edition === other;

type Found = Pick<EventMoment, "state" | "leftTime"> & Partial<EventMoment>;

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
