import type { TableRow } from "../tables/table_rows";
import { entriesOf, entryAt } from "./calendars";

/** The parts of the crossover that have times of their own, by their rows in `ActivitySubConfigData`. */
export enum CrossoverPart {
  Gifts = 4,
  Hunt = 5,
  Cards = 6,
  Tasks = 7,
  Community = 10,
}

type Times = Pick<TableRow<"ActivitySubConfigData">, "BeginTime" | "RunTime">;
/** Reads a date of the tables, in seconds. */
type TimeOf = (date: string) => number;

/** The first second that no longer belongs to it. */
export const endOf = ({ BeginTime, RunTime }: Times, timeOf: TimeOf) => timeOf(BeginTime) + 60 * RunTime;

export const runsAt = (times: Times | undefined, now: number, timeOf: TimeOf) =>
  times !== undefined && timeOf(times.BeginTime) <= now && now < endOf(times, timeOf);

type CardEdition = TableRow<"LinkageCardVersionConfigData">;

/** The editions of the cards take turns. */
export const cardEditionAt = (editions: readonly CardEdition[], timeOf: TimeOf, now: number) =>
  entryAt(entriesOf(editions, timeOf), now)?.row;

/** One card stays with the player. */
export const LEAST_TO_GIVE = 2;

/** Signs of a card code, with its prefix. */
export const CODE_LENGTH = { least: 14, most: 19 };

/** `Ver` of records from before 25 December 2026, when the editions began to take turns: that one is history. */
export const FORGOTTEN_EDITION = "6_1";

/** On the `Ver` of a record stand the event and the edition of its cards, counted on from the forgotten one. */
export const recordEdition = (version: number) => `6_${version + 1}`;

/** What `RecordType` tells of a card that has changed hands. */
export enum CardMove {
  Sent = 1,
  Received = 2,
}
