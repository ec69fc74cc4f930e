import type { EventMoment } from "./event_times";

const DAY = 86_400;
const MINUTE = 60;

/** The celebration's row among the activities. */
export const CELEBRATION = 12;

/**
 * A part of the celebration has days of its own, and begins anew with every run of the whole. `start` is its first
 * second and `minutes` its length; both answers are in seconds of the server.
 */
export function runOfPart(whole: EventMoment, start: number, minutes: number, now: number) {
  return {
    start: Math.max(whole.loopStart, start),
    end: Math.min(now + whole.leftTime, start + minutes * MINUTE),
  };
}

/** When the tasks change next: every day at the hour at which their part began. */
export function nextTaskChange(start: number, now: number) {
  return start + (Math.floor((now - start) / DAY) + 1) * DAY;
}
