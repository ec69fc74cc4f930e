import { TIME_ONE_DAY_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { EventMoment } from "./event_times";

/** Row of the celebration in the activity table. */
export const CELEBRATION_ROW = 12;

/**
 * Returns the start and end of a part of the celebration, in server time. Parts have their own days and
 * restart with each run of the celebration. `start` is the part's first second, `minutes` its duration.
 */
export function getPartTimes(celebration: EventMoment, start: number, minutes: number, now: number) {
  return {
    start: Math.max(celebration.loopStart, start),
    end: Math.min(now + celebration.leftTime, start + minutes * TIME_ONE_MIN_SEC),
  };
}

/**
 * Returns the time at which the tasks change next. They change daily, at the time of day when their part
 * began.
 */
export function getNextTaskChange(start: number, now: number) {
  return start + (Math.floor((now - start) / TIME_ONE_DAY_SEC) + 1) * TIME_ONE_DAY_SEC;
}
