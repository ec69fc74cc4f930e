import type { TableRow } from "../tables/table_rows";
import { entryAt, successive } from "./calendars";

type Pool = TableRow<"HeroDrawData">;

/** `timeType` of pools with dates; those of newcomers count days. */
const DATED = 1;

/** The boards take turns in the pool that is on offer: tells which one lies there, and until when, in seconds. */
export function heroBoardAt(
  pools: Readonly<Record<string, Pool>>,
  timeOf: (date: string) => number,
  now: number,
) {
  const boards = Object.values(pools)
    .filter(({ timeType }) => timeType === DATED)
    .map((row) => ({ row, start: timeOf(row.condition[0]), end: timeOf(row.condition[1]) + 1 }));
  return entryAt(successive(boards), now);
}
