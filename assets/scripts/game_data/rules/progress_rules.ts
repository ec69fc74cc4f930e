import type { TableRow } from "../tables/table_rows";
import type { Entry } from "./calendars";
import type { ActTime, Schedule } from "./event_times";

type Row = TableRow<"ProgressChampionConfigData">;

export interface ProgressRound extends Entry {
  row: Row;
}

/** Returns the rounds of the New Server Race, each including the pause after it. */
export const getProgressRounds = (
  rows: readonly Row[],
  getTimes: (row: Schedule) => ActTime | undefined,
): ProgressRound[] =>
  rows.map((row) => {
    const { startTs: start = 0, duration = 0, interval = 0 } = getTimes(row) ?? {};
    return { row, start, end: start + duration + interval };
  });
