import { clock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_DAY_SEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_HOUR_SEC,
} from "#scripts/client_core/time/time_const";
import { setting } from "./tables";

export const seconds = () => Math.floor(clock.now() / 1000);

/** When something began that begins now: a client whose clock is some seconds behind shall not find it closed. */
export const justNow = () => seconds() - 30;

/**
 * Where this machine stands, in whole hours east of UTC: clients know no others. Summer time doesn't count: with it,
 * days would have 23 or 25 hours, and the dates of the tables would move while an event runs.
 */
export function timeZone() {
  const [january, july] = [0, 6].map((month) => -new Date(2026, month).getTimezoneOffset());
  return Math.round(Math.min(january, july) / 60);
}

/** When a date of the tables is, in milliseconds: they tell the time of this machine's zone. */
export const timeOf = (date: string) =>
  Date.parse(`${date.replace(" ", "T")}Z`) - timeZone() * TIME_ONE_HOUR_MSEC;

/** The same in seconds. */
export const secondsAt = (date: string) => timeOf(date) / 1000;

/** When the calendar's day of an instant began, in seconds. */
export function midnightBefore(instant: number) {
  const zone = timeZone() * TIME_ONE_HOUR_SEC;
  return instant - ((instant + zone) % TIME_ONE_DAY_SEC);
}

/** When the running day ends, or that of another instant, in milliseconds. */
export function nextDay(instant = clock.now()) {
  const day = Math.floor((instant - dayOffset()) / TIME_ONE_DAY_MSEC);
  return (day + 1) * TIME_ONE_DAY_MSEC + dayOffset();
}

/** When the running day began, in seconds. */
export const dayStart = () => nextDay() / 1000 - TIME_ONE_DAY_SEC;

/** Which reset a stored one means: where it lies hangs on the zone, and the services may have moved since. */
export const resetNear = (time: number) => dayEndingAt(time) * TIME_ONE_DAY_MSEC + dayOffset();

/** Days have numbers, one more for each. */
export const dayEndingAt = (reset: number) => Math.round((reset - dayOffset()) / TIME_ONE_DAY_MSEC);

/** The Monday on or before a day. Day 0 was a Thursday. */
export const mondayBefore = (day: number) => day - ((day + 3) % 7);

/** The first reset on a Monday to come, or after another instant. */
export function nextWeek(instant = clock.now()) {
  const day = Math.floor((instant - dayOffset()) / TIME_ONE_DAY_MSEC);
  return (mondayBefore(day) + 7) * TIME_ONE_DAY_MSEC + dayOffset();
}

/** When the calendar's week began, in seconds. */
export function mondayMidnight() {
  const zone = timeZone() * TIME_ONE_HOUR_SEC;
  const day = Math.floor((seconds() + zone) / TIME_ONE_DAY_SEC);
  return mondayBefore(day) * TIME_ONE_DAY_SEC - zone;
}

/** From midnight in Greenwich to the hour at which a day begins here. */
function dayOffset() {
  return (setting(3) - timeZone()) * TIME_ONE_HOUR_MSEC;
}
