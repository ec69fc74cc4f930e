import { TIME_ONE_MIN_SEC } from "#scripts/client_core/time/time_const";

/** Something in a calendar: its first second, and the first one that no longer belongs to it. */
export interface Entry {
  start: number;
  end: number;
}

/** The entries of a table that tells when each of them begins, and its length in minutes. */
export const entriesOf = <Row extends { BeginTime: string; RunTime: number }>(
  rows: readonly Row[],
  timeOf: (date: string) => number,
) =>
  rows.map((row) => {
    const start = timeOf(row.BeginTime);
    return { row, start, end: start + row.RunTime * TIME_ONE_MIN_SEC };
  });

/** Entries that make room for one another: each lasts until the next one begins. */
export function successive<Dated extends Entry>(entries: readonly Dated[]): Dated[] {
  const sorted = entries.toSorted((a, b) => a.start - b.start);
  return sorted.map((entry, place) => ({ ...entry, end: sorted[place + 1]?.start ?? entry.end }));
}

/** No calendar runs out: after its last entry comes the first again. Gives an entry the time at which it is on, or next. */
export function turnOf<Dated extends Entry>(entry: Dated, calendar: readonly Entry[], now: number): Dated {
  const first = Math.min(...calendar.map(({ start }) => start));
  const length = Math.max(...calendar.map(({ end }) => end)) - first;
  const passed = length * Math.max(0, Math.floor((now - entry.end) / length) + 1);
  return { ...entry, start: entry.start + passed, end: entry.end + passed };
}

/** What is on. */
export const entryAt = <Dated extends Entry>(calendar: readonly Dated[], now: number): Dated | undefined =>
  calendar.map((entry) => turnOf(entry, calendar, now)).find(({ start }) => start <= now);
