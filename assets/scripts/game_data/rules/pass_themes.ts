import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import type { TableRow } from "../tables/table_rows";
import { findCurrentEntry, makeSuccessive } from "./calendars";

type Theme = TableRow<"BattlePassBaseConfigData">;

/** Duration of a player's season, and of the last theme. */
export const PASS_SEASON_SECONDS = 30 * TIME_ONE_DAY_SEC;

/**
 * Returns the theme for seasons that begin now, with its start. Each theme lasts until the next one begins.
 */
export function findPassTheme(themes: readonly Theme[], parseDate: (date: string) => number, now: number) {
  const calendar = themes.map((row) => {
    const start = parseDate(row.OpenTime);
    return { row, start, end: start + PASS_SEASON_SECONDS };
  });
  return findCurrentEntry(makeSuccessive(calendar), now);
}
