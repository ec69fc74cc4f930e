import type { TableRow } from "../tables/table_rows";
import { createEntries, findCurrentEntry } from "./calendars";

/** Parts of the crossover with their own times, by their rows in `ActivitySubConfigData`. */
export enum CrossoverPart {
  Gifts = 4,
  Hunt = 5,
  Cards = 6,
  Tasks = 7,
  Community = 10,
}

type Times = Pick<TableRow<"ActivitySubConfigData">, "BeginTime" | "RunTime">;
/** Converts a date in a table to seconds. */
type ParseDate = (date: string) => number;

/** Returns the end of a part: the first second after it. */
export const getEndTime = ({ BeginTime, RunTime }: Times, parseDate: ParseDate) =>
  parseDate(BeginTime) + 60 * RunTime;

export const isRunningAt = (times: Times | undefined, now: number, parseDate: ParseDate) =>
  times !== undefined && parseDate(times.BeginTime) <= now && now < getEndTime(times, parseDate);

type CardTheme = TableRow<"LinkageCardVersionConfigData">;

/** Returns the current theme of the cards. The themes rotate. */
export const findCardTheme = (themes: readonly CardTheme[], parseDate: ParseDate, now: number) =>
  findCurrentEntry(createEntries(themes, parseDate), now)?.row;

/** Minimum number of copies for giving one away, because one stays with the player. */
export const MIN_COPIES_TO_GIVE = 2;

/** Number of characters in a card code, including its prefix. */
export const CODE_LENGTH = { min: 14, max: 19 };

/**
 * `Ver` of records from an older version, before 25 December 2026, in which the themes of the cards didn't rotate yet.
 * These records aren't shown.
 */
export const HIDDEN_VERSION = "6_1";

/**
 * Returns `Ver` for a new record. `version` is the ID of the cards' current theme. 1 is added to it, because
 * `HIDDEN_VERSION` already uses the first number.
 */
export const formatRecordVersion = (version: number) => `6_${version + 1}`;

/** `RecordType` of a card that has changed hands. */
export enum CardMove {
  Sent = 1,
  Received = 2,
}
