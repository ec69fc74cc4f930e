import type { GamePlayer } from "#scripts/entity/game_player";
import {
  type ActTime,
  type EventMoment,
  getEventEdition,
  getEventMoment,
  getEventTimes,
  isRunning,
  isSameRun,
  type Schedule,
} from "#scripts/game_data/rules/event_times";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getMidnightBefore, getNowInSeconds, parseDateSeconds } from "../days";
import { tables } from "../tables";

type Row = TableRow<"ActivityConfigData">;

/** Returns when an event runs for the player. */
export function getPlayerEventTimes(record: GamePlayer, row: Schedule): ActTime {
  const created = record.timeManger.CreateTime;
  const calendar = {
    created,
    get firstMidnight() {
      return getMidnightBefore(created);
    },
    serverId: record.ServerId,
    get openingDay() {
      return getMidnightBefore(record.UgcManager.serverOpenTime / 1000);
    },
    settings: tables.GlobalConfigData,
    parseDate: parseDateSeconds,
  };
  return getEventTimes(row, calendar) ?? {};
}

/** Returns the event's state for the player, with the number and start of the latest run if it repeats. */
export const getEventState = (record: GamePlayer, row: Schedule, now = getNowInSeconds()): EventMoment =>
  getEventMoment(getPlayerEventTimes(record, row), now);

export const isRunningFor = (record: GamePlayer, row: Row | undefined) =>
  row !== undefined && isRunning(getEventState(record, row));

/**
 * Returns a number that identifies the event's latest run: its start in seconds, or `Version` if the event
 * doesn't repeat. The player starts from the beginning in each run.
 */
export const getCurrentEdition = (record: GamePlayer, row: Row) =>
  getEventEdition(row, getEventState(record, row));

/**
 * Whether the server's clock was set back, by less than a day, to before the start of the player's run. The
 * player stays in that run, because the rewards of the previous one were already paid.
 */
export const isAheadOfClock = (start: number) =>
  start > getNowInSeconds() && isSameRun(start, getNowInSeconds());
