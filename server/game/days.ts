import { clock } from "#engine/clock";
import { tables } from "./tables";

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

export const seconds = () => Math.floor(clock.now() / 1000);

/** Where this machine stands, in whole hours east of UTC: clients know no others. */
export const timeZone = () => Math.round(-new Date(clock.now()).getTimezoneOffset() / 60);

/** When a date of the tables is, in milliseconds: they tell the time of this machine's zone. */
export const timeOf = (date: string) => Date.parse(`${date.replace(" ", "T")}Z`) - timeZone() * HOUR;

/** When the calendar's day of an instant began, in seconds. */
export function midnightBefore(instant: number) {
  const zone = timeZone() * 3600;
  return instant - ((instant + zone) % 86_400);
}

/** When the running day ends, in milliseconds. */
export function nextDay() {
  const day = Math.floor((clock.now() - dayOffset()) / DAY);
  return (day + 1) * DAY + dayOffset();
}

/** The first reset on a Monday to come. */
export function nextWeek() {
  const day = Math.floor((clock.now() - dayOffset()) / DAY);
  // Day 0 was a Thursday.
  const sinceMonday = (day + 3) % 7;
  return (day + 7 - sinceMonday) * DAY + dayOffset();
}

/** From midnight in Greenwich to the hour at which a day begins here. */
function dayOffset() {
  return (tables.GlobalConfigData.getInt(3) - timeZone()) * HOUR;
}
