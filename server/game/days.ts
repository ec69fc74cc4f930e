import { clock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_DAY_SEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_HOUR_SEC,
} from "#scripts/client_core/time/time_const";
import { getSetting } from "./tables";

export const getNowInSeconds = () => Math.floor(clock.now() / 1000);

/**
 * Returns the start time for something that begins now, in seconds. It is slightly in the past, so that it
 * has also come for clients whose clock is behind.
 */
export const getStartTime = () => getNowInSeconds() - 30;

/**
 * Returns this machine's time zone in whole hours east of UTC, because clients know no others. Daylight
 * saving time doesn't count: it would make days of 23 or 25 hours, and move the tables' dates while an event
 * runs.
 */
export function getTimeZone() {
  const [january, july] = [0, 6].map((month) => -new Date(2026, month).getTimezoneOffset());
  return Math.round(Math.min(january, july) / 60);
}

/** Converts a date of the tables to milliseconds. These dates are in this machine's time zone. */
export const parseDateMs = (date: string) =>
  Date.parse(`${date.replace(" ", "T")}Z`) - getTimeZone() * TIME_ONE_HOUR_MSEC;

/** Converts a date of the tables to seconds. */
export const parseDateSeconds = (date: string) => parseDateMs(date) / 1000;

/** Returns the last midnight before a time. Both are in seconds. */
export function getMidnightBefore(instant: number) {
  const zone = getTimeZone() * TIME_ONE_HOUR_SEC;
  return instant - ((instant + zone) % TIME_ONE_DAY_SEC);
}

/**
 * Returns the end of the day that contains `instant`, by default the current one. Both are in milliseconds.
 */
export function getDayEnd(instant = clock.now()) {
  const day = Math.floor((instant - getDayOffset()) / TIME_ONE_DAY_MSEC);
  return (day + 1) * TIME_ONE_DAY_MSEC + getDayOffset();
}

/** Returns when the current day began, in seconds. */
export const getDayStart = () => getDayEnd() / 1000 - TIME_ONE_DAY_SEC;

/**
 * Returns the daily reset that is nearest to a stored one, in milliseconds. The two differ if the time zone
 * has changed since.
 */
export const getNearestReset = (time: number) => getDayNumber(time) * TIME_ONE_DAY_MSEC + getDayOffset();

/** Returns the consecutive number of the day that ends with this daily reset, which is in milliseconds. */
export const getDayNumber = (reset: number) => Math.round((reset - getDayOffset()) / TIME_ONE_DAY_MSEC);

/**
 * Returns the Monday on or before a day. Both are days since 1 January 1970, which was a Thursday. For the
 * same day, `getDayNumber` returns one more.
 */
export const getMondayBefore = (day: number) => day - ((day + 3) % 7);

/** Returns the first weekly reset after `instant`, in milliseconds. */
export function getNextWeeklyReset(instant = clock.now()) {
  const day = Math.floor((instant - getDayOffset()) / TIME_ONE_DAY_MSEC);
  return (getMondayBefore(day) + 7) * TIME_ONE_DAY_MSEC + getDayOffset();
}

/** Returns when the calendar week began, in seconds. */
export function getWeekStart() {
  const zone = getTimeZone() * TIME_ONE_HOUR_SEC;
  const day = Math.floor((getNowInSeconds() + zone) / TIME_ONE_DAY_SEC);
  return getMondayBefore(day) * TIME_ONE_DAY_SEC - zone;
}

/** Returns the milliseconds from midnight UTC to the hour at which a day begins here. */
function getDayOffset() {
  return (getSetting(3) - getTimeZone()) * TIME_ONE_HOUR_MSEC;
}
