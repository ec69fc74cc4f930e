import { TIME_ONE_DAY_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import { ActivityTimeState, ActTimeType } from "#scripts/global/definitions/game_enums";
import type { GlobalConfigData } from "../tables/global_config_data";
import type { TableRow } from "../tables/table_rows";

type ActivityRow = TableRow<"ActivityConfigData">;
export type Schedule = Pick<ActivityRow, "TimeType" | "BeginTime" | "RunTime" | "RestTime">;

/** Times of an event, in seconds. Features with their own times can use this as well. */
export interface ActTime {
  timeType?: ActTimeType;
  startTs?: number;
  duration?: number;
  /** Pause between two runs, or grace period after the only one. */
  interval?: number;
  endTs?: number;
}

/**
 * Data from which an event's times are calculated, besides its row. All times are in seconds. A value is only
 * read if a row needs it.
 */
export interface EventCalendar {
  /** When the player's account was created. */
  readonly created: number;
  /** Start of the day on which the account was created, in the player's time zone. */
  readonly firstMidnight: number;
  readonly serverId: number;
  /** Start of the day on which the server opened. */
  readonly openingDay: number;
  readonly settings: GlobalConfigData;
  /** Converts a date in a table to seconds. */
  parseDate(date: string): number;
}

export interface EventMoment {
  state: ActivityTimeState;
  /**
   * Seconds until the state ends. After an event: seconds since its end, or until its grace period is over.
   */
  leftTime: number;
  /** Number of the latest run, from 1. 0 if none has begun yet, and for events that don't repeat. */
  loopNum: number;
  /** Start of the latest run, or of the first one if none has begun yet. 0 for events that don't repeat. */
  loopStart: number;
}

/** Row of `GlobalConfigData` with the date that counts as the opening of all old servers. */
const FIRST_OPENING_ROW = 8000006;
/**
 * Row of `GlobalConfigData` with the number of the last old server. Newer servers count days from their own
 * opening.
 */
const LAST_OLD_SERVER_ROW = 8000008;

/** Later than any real time. */
const MAX_TIME = 1e22;
/** Seconds left for an event that never ends. */
const ENDLESS_TIME = 999999999999;

const getRunSeconds = (row: Schedule) => row.RunTime * TIME_ONE_MIN_SEC;
const getRestSeconds = (row: Schedule) => row.RestTime * TIME_ONE_MIN_SEC;

function getFirstDay({ serverId, openingDay, settings, parseDate }: EventCalendar) {
  return serverId <= settings.getInt(LAST_OLD_SERVER_ROW)
    ? parseDate(settings.getString(FIRST_OPENING_ROW))
    : openingDay;
}

function createSingleRun(startTs: number, duration: number, countedFrom = startTs): ActTime {
  return { startTs, duration, endTs: countedFrom + duration };
}

const calculateByTimeType: Partial<Record<number, (row: Schedule, calendar: EventCalendar) => ActTime>> = {
  [ActTimeType.NONE]: () => ({ startTs: 0, duration: MAX_TIME, endTs: MAX_TIME }),
  /** Ends at midnight in the player's time zone, wherever the server is. */
  [ActTimeType.SEVEN_DAY]: (row, { created, firstMidnight }) =>
    createSingleRun(created, getRunSeconds(row), firstMidnight),
  [ActTimeType.BEGIN_END]: (row, { parseDate }) =>
    createSingleRun(parseDate(row.BeginTime), getRunSeconds(row)),
  [ActTimeType.BEGIN_DURATION_LOOP]: (row, { parseDate }) => ({
    startTs: parseDate(row.BeginTime),
    duration: getRunSeconds(row),
    interval: getRestSeconds(row),
    endTs: -1,
  }),
  [ActTimeType.REGISTER]: (row, { created }) => createSingleRun(created, getRunSeconds(row)),
  [ActTimeType.SERVER_BEGIN_LOOP]: (row, calendar) => ({
    ...createSingleRun(
      Math.floor(getFirstDay(calendar) + (Number(row.BeginTime) - 1) * TIME_ONE_DAY_SEC),
      getRunSeconds(row),
    ),
    interval: getRestSeconds(row),
  }),
};

/** Returns the times of an event. Undefined if the row's `TimeType` is unknown. */
export function getEventTimes(row: Schedule, calendar: EventCalendar): ActTime | undefined {
  const timeType = row.TimeType as ActTimeType;
  const time = calculateByTimeType[timeType]?.(row, calendar);
  return time && { timeType, ...time };
}

/** Returns the state of an event at a point in time. */
export function getEventMoment(time: ActTime, now: number): EventMoment {
  return { loopNum: 0, loopStart: 0, ...calculateMoment(time, now) };
}

export const isRunning = ({ state }: EventMoment) => state === ActivityTimeState.running;

/** Returns a number that identifies a run of an event. The player starts from the beginning in each run. */
export function getEventEdition(row: Pick<ActivityRow, "TimeType" | "Version">, { loopStart }: EventMoment) {
  return row.TimeType === ActTimeType.BEGIN_DURATION_LOOP ? loopStart : Number(row.Version);
}

/**
 * Whether two start times belong to the same run. Dates depend on the server's time zone, so the times may
 * differ after the server has moved.
 */
export const isSameRun = (start: number, other: number) => Math.abs(start - other) < TIME_ONE_DAY_SEC;

export const isSameEdition = ({ TimeType }: Pick<ActivityRow, "TimeType">, edition: number, other: number) =>
  TimeType === ActTimeType.BEGIN_DURATION_LOOP ? isSameRun(edition, other) : edition === other;

type CalculatedMoment = Pick<EventMoment, "state" | "leftTime"> & Partial<EventMoment>;

function calculateMoment(time: ActTime, now: number): CalculatedMoment {
  const { timeType, startTs = 0, endTs = 0, interval = 0 } = time;
  switch (timeType) {
    case ActTimeType.NONE:
      return { state: ActivityTimeState.running, leftTime: ENDLESS_TIME };
    case ActTimeType.BEGIN_DURATION_LOOP:
      return calculateLoopMoment(time, now);
    case ActTimeType.SEVEN_DAY:
    case ActTimeType.BEGIN_END:
    case ActTimeType.REGISTER:
    case ActTimeType.SERVER_BEGIN_LOOP: {
      if (startTs > now) return { state: ActivityTimeState.notstart, leftTime: startTs - now };
      if (now <= endTs) return { state: ActivityTimeState.running, leftTime: endTs - now };
      const hasGrace = timeType === ActTimeType.SERVER_BEGIN_LOOP;
      return { state: ActivityTimeState.ended, leftTime: hasGrace ? endTs + interval - now : now - endTs };
    }
    default:
      return { state: ActivityTimeState.none, leftTime: endTs - now };
  }
}

function calculateLoopMoment(
  { startTs = 0, duration = 0, interval = 0, endTs = 0 }: ActTime,
  now: number,
): CalculatedMoment {
  const period = duration + interval;
  // Without a duration or a readable date, the event never runs.
  if (!(period > 0) || Number.isNaN(startTs)) return { state: ActivityTimeState.none, leftTime: endTs - now };
  const loopNum = startTs < now ? Math.ceil((now - startTs) / period) : 0;
  const loopStart = loopNum > 0 ? startTs + (loopNum - 1) * period : startTs;
  const runEnd = loopStart + duration;
  const loop = { loopNum, loopStart };
  if (loopStart > now) return { ...loop, state: ActivityTimeState.notstart, leftTime: loopStart - now };
  if (runEnd > now) return { ...loop, state: ActivityTimeState.running, leftTime: runEnd - now };
  return { ...loop, state: ActivityTimeState.looprest, leftTime: runEnd + interval - now };
}
