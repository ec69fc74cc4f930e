import type { GamePlayer } from "#scripts/entity/game_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { seconds, timeOf } from "./days";

type Row = TableRow<"ActivityConfigData">;

// Kinds of times in the event table.
const REPEATS = 3;
const SINCE_REGISTRATION = 4;

/** Whether an event is on for the player. */
export function isRunningFor(record: GamePlayer, row: Row | undefined) {
  if (!row) return false;
  const passed = seconds() - startOf(row, record.timeManger.CreateTime);
  return passed >= 0 && passed <= row.RunTime * 60;
}

/** Tells the runs of an event apart: in each of them the player begins anew. */
export function editionOf(row: Row) {
  return row.TimeType === REPEATS ? startOf(row, 0) : Number(row.Version);
}

/** Of the last run that has begun, in seconds. */
function startOf({ TimeType, BeginTime, RunTime, RestTime }: Row, created: number) {
  if (TimeType === SINCE_REGISTRATION) return created;
  const first = timeOf(BeginTime) / 1000;
  const period = (RunTime + RestTime) * 60;
  const runs = TimeType === REPEATS ? Math.max(0, Math.floor((seconds() - first) / period)) : 0;
  return first + runs * period;
}
