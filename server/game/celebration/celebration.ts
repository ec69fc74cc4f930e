import type { GamePlayer } from "#scripts/entity/game_player";
import { CELEBRATION_ROW, getPartTimes } from "#scripts/game_data/rules/celebration";
import { isRunning, isSameRun } from "#scripts/game_data/rules/event_times";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getNowInSeconds, parseDateSeconds } from "../days";
import { getEventState, isAheadOfClock } from "../events/event_times";
import type { Player } from "../player";
import { Code, RequestError } from "../request_error";
import { tables } from "../tables";
import { type EventProgress, mailUnclaimedRewards } from "../unclaimed_rewards";
import { isUnlocked } from "../unlocks";

/** The current run of a part of the celebration, with its start and end in seconds. */
export interface PartRun {
  part: TableRow<"ActivitySubConfigData">;
  start: number;
  end: number;
}

/**
 * Returns the current run of a part of the celebration. `partType` is the part's `ActType`, or the ID of one
 * of its rows in `ActivitySubConfigData`. Undefined while the part is closed for the player.
 */
export function findRunningPart(record: GamePlayer, partType: string | number): PartRun | undefined {
  const row = tables.ActivityConfigData.getOne(CELEBRATION_ROW);
  if (!row || !isUnlocked(record, row.ActType)) return undefined;
  const celebrationRun = getEventState(record, row);
  if (!isRunning(celebrationRun)) return undefined;
  const now = getNowInSeconds();
  const entries = tables.ActivitySubConfigData.getArray().filter(
    ({ ID, ActType, RelatedActID }) =>
      RelatedActID === CELEBRATION_ROW && (ID === partType || ActType === partType),
  );
  return entries
    .map((part) => ({
      part,
      ...getPartTimes(celebrationRun, parseDateSeconds(part.BeginTime), part.RunTime, now),
    }))
    .find(({ start, end }) => start <= now && now < end);
}

/**
 * Returns the current run of a part of the celebration, as `findRunningPart` does. Throws while the part is
 * closed for the player.
 */
export function requireRunningPart(record: GamePlayer, partType: string | number) {
  const run = findRunningPart(record, partType);
  if (!run) throw new RequestError(Code.JustEnded);
  return run;
}

/**
 * Ends the player's run of a part of the celebration if it is over: mails the unclaimed rewards, and resets
 * the counters once the next run has begun. `edition` is the start time of the run to which the counters
 * belong.
 */
export function updatePartRun(player: Player, actType: string, { edition, collect, begin }: EventProgress) {
  const run = findRunningPart(player.record, actType);
  if (isAheadOfClock(edition) || (run && isSameRun(run.start, edition))) return;
  mailUnclaimedRewards(player, collect());
  if (run) begin(run.start);
}
