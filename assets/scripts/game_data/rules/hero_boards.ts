import type { TableRow } from "../tables/table_rows";
import { entryAt, successive } from "./calendars";

type Pool = TableRow<"HeroDrawData">;

/** `timeType` of pools with dates. Pools for new players count days. */
const DATED = 1;

/** Returns the board that is currently on offer, and until when, in seconds. The boards rotate. */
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
