import type { TableRow } from "../tables/table_rows";
import { findCurrentEntry, makeSuccessive } from "./calendars";

type Pool = TableRow<"HeroDrawData">;

/** `timeType` of pools with dates. Pools for new players count days. */
const DATED_TIME_TYPE = 1;

/** Returns the board that is currently on offer, and until when, in seconds. The boards rotate. */
export function findHeroBoard(
  pools: Readonly<Record<string, Pool>>,
  parseDate: (date: string) => number,
  now: number,
) {
  const boards = Object.values(pools)
    .filter(({ timeType }) => timeType === DATED_TIME_TYPE)
    .map((row) => ({ row, start: parseDate(row.condition[0]), end: parseDate(row.condition[1]) + 1 }));
  return findCurrentEntry(makeSuccessive(boards), now);
}
