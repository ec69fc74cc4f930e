import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";

/** An entry in a calendar. `end` is the first second after it. */
export interface Entry {
  start: number;
  end: number;
}

/** Returns the calendar entries of a table that has start dates and durations in minutes. */
export const createEntries = <Row extends { BeginTime: string; RunTime: number }>(
  rows: readonly Row[],
  parseDate: (date: string) => number,
) =>
  rows.map((row) => {
    const start = parseDate(row.BeginTime);
    return { row, start, end: start + row.RunTime * TIME_ONE_MIN_SEC };
  });

/** Makes each entry last until the next one begins. The last one keeps its end. */
export function makeSuccessive<Dated extends Entry>(entries: readonly Dated[]): Dated[] {
  const sorted = entries.toSorted((a, b) => a.start - b.start);
  return sorted.map((entry, index) => ({ ...entry, end: sorted[index + 1]?.start ?? entry.end }));
}

/** Returns an entry with the times of its current or next occurrence, because calendars repeat endlessly. */
export function getNextOccurrence<Dated extends Entry>(
  entry: Dated,
  calendar: readonly Entry[],
  now: number,
): Dated {
  const first = Math.min(...calendar.map(({ start }) => start));
  const length = Math.max(...calendar.map(({ end }) => end)) - first;
  const offset = length * Math.max(0, Math.floor((now - entry.end) / length) + 1);
  return { ...entry, start: entry.start + offset, end: entry.end + offset };
}

export const findCurrentEntry = <Dated extends Entry>(
  calendar: readonly Dated[],
  now: number,
): Dated | undefined =>
  calendar.map((entry) => getNextOccurrence(entry, calendar, now)).find(({ start }) => start <= now);
