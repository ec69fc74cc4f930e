import type { GamePlayer } from "#scripts/entity/game_player";
import {
  type ActTime,
  type EventMoment,
  editionOf,
  isRunning,
  isSameRun,
  momentOf,
  type Schedule,
  timesOf,
} from "#scripts/game_data/rules/event_times";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { midnightBefore, seconds, secondsAt } from "../days";
import { tables } from "../tables";

type Row = TableRow<"ActivityConfigData">;

/** When an event runs for the player. */
export function eventTimes(record: GamePlayer, row: Schedule): ActTime {
  const created = record.timeManger.CreateTime;
  const calendar = {
    created,
    get firstMidnight() {
      return midnightBefore(created);
    },
    serverId: record.ServerId,
    get openingDay() {
      return midnightBefore(record.UgcManager.serverOpenTime / 1000);
    },
    settings: tables.GlobalConfigData,
    timeOf: secondsAt,
  };
  return timesOf(row, calendar) ?? {};
}

/** Where an event stands for the player. */
export const eventMoment = (record: GamePlayer, row: Schedule, now = seconds()): EventMoment =>
  momentOf(eventTimes(record, row), now);

/** Whether an event is on for the player. */
export const isRunningFor = (record: GamePlayer, row: Row | undefined) =>
  row !== undefined && isRunning(eventMoment(record, row));

/** Tells the runs of an event apart: in each of them the player begins anew. */
export const editionFor = (record: GamePlayer, row: Row) => editionOf(row, eventMoment(record, row));

/**
 * Whether a run that somebody is in begins only within a day: the clock was set back since. He stays in it, for what the
 * last one owed him is paid.
 */
export const isYetToCome = (start: number) => start > seconds() && isSameRun(start, seconds());
