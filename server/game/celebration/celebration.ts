import type { GamePlayer } from "#scripts/entity/game_player";
import { CELEBRATION, runOfPart } from "#scripts/game_data/rules/celebration";
import { isRunning, isSameRun } from "#scripts/game_data/rules/event_times";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { seconds, secondsAt } from "../days";
import { eventMoment, isYetToCome } from "../events/event_times";
import { type EventProgress, sendLeftovers } from "../leftovers";
import type { Player } from "../player";
import { Code, Refusal } from "../refusal";
import { tables } from "../tables";
import { isUnlocked } from "../unlocks";

/** The current run of a part of the celebration, with its first and last second. */
export interface PartRun {
  part: TableRow<"ActivitySubConfigData">;
  start: number;
  end: number;
}

/**
 * Returns the current run of a part by its `ActType`, or of one of its entries by ID. Undefined while it is
 * closed for the player.
 */
export function partRun(record: GamePlayer, wanted: string | number): PartRun | undefined {
  const row = tables.ActivityConfigData.getOne(CELEBRATION);
  if (!row || !isUnlocked(record, row.ActType)) return undefined;
  const whole = eventMoment(record, row);
  if (!isRunning(whole)) return undefined;
  const now = seconds();
  const entries = tables.ActivitySubConfigData.getArray().filter(
    ({ ID, ActType, RelatedActID }) => RelatedActID === CELEBRATION && (ID === wanted || ActType === wanted),
  );
  return entries
    .map((part) => ({ part, ...runOfPart(whole, secondsAt(part.BeginTime), part.RunTime, now) }))
    .find(({ start, end }) => start <= now && now < end);
}

/** The same for requests, which are refused while the part is closed. */
export function openPart(record: GamePlayer, wanted: string | number) {
  const run = partRun(record, wanted);
  if (!run) throw new Refusal(Code.JustEnded);
  return run;
}

/**
 * Moves a player from one run of a part to the next: mails what was left unclaimed, and resets the counters.
 * `edition` is the first second of the run to which the counters belong.
 */
export function followPart(player: Player, actType: string, { edition, collect, begin }: EventProgress) {
  const run = partRun(player.record, actType);
  if (isYetToCome(edition) || (run && isSameRun(run.start, edition))) return;
  sendLeftovers(player, collect());
  if (run) begin(run.start);
}
