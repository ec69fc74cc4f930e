import { TIME_ONE_DAY_SEC, TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";
import type { EventMoment } from "./event_times";

/** The celebration's row among the activities. */
export const CELEBRATION = 12;

/**
 * A part of the celebration has days of its own, and begins anew with every run of the whole. `start` is its first
 * second and `minutes` its length; both answers are in seconds of the server.
 */
export function runOfPart(whole: EventMoment, start: number, minutes: number, now: number) {
  return {
    start: Math.max(whole.loopStart, start),
    end: Math.min(now + whole.leftTime, start + minutes * TIME_ONE_MIN_SEC),
  };
}

/** When the tasks change next: every day at the hour at which their part began. */
export function nextTaskChange(start: number, now: number) {
  return start + (Math.floor((now - start) / TIME_ONE_DAY_SEC) + 1) * TIME_ONE_DAY_SEC;
}
