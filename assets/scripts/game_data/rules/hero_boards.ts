import type { TableRow } from "../tables/table_rows";
import { findCurrentEntry, makeSuccessive } from "./calendars";

type Board = TableRow<"HeroDrawData">;

/** `timeType` of boards with dates. The board for new players counts days since the registration instead. */
const DATED_TIME_TYPE = 1;

/**
 * Returns the current board of the hero pool, with its start and end in seconds. A board is a row of
 * `HeroDrawData` with a set of prizes. The boards take turns.
 */
export function findHeroBoard(
  rows: Readonly<Record<string, Board>>,
  parseDate: (date: string) => number,
  now: number,
) {
  const boards = Object.values(rows)
    .filter(({ timeType }) => timeType === DATED_TIME_TYPE)
    .map((row) => ({ row, start: parseDate(row.condition[0]), end: parseDate(row.condition[1]) + 1 }));
  return findCurrentEntry(makeSuccessive(boards), now);
}
