import { isSameEdition } from "#scripts/game_data/rules/event_times";
import type { ItemCount } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { getCurrentEdition, isAheadOfClock, isRunningFor } from "./events/event_times";
import { sendMail } from "./mail";
import type { Player } from "./player";
import { removeQuest, restartQuestPool } from "./quest_progress";
import { questsByPool } from "./tables";

/** ID of the mail with unclaimed rewards. */
const UNCLAIMED_MAIL_ID = 6;

/** Mails a player what they earned but didn't claim in time. */
export function mailUnclaimedRewards(player: Player, items: readonly ItemCount[]) {
  if (items.some(({ count }) => count > 0)) sendMail(player, UNCLAIMED_MAIL_ID, items);
}

/**
 * Types of quests that can be completed while the player is away: a friend names them as the inviter, or the
 * guild war ends.
 */
const QUESTS_DONE_WHILE_AWAY = ["invite_friend", "gvg_score"];

/**
 * Restarts a pool's quests. Mails the rewards of quests that may have been completed while the player was
 * away.
 */
export function renewQuestPool(player: Player, poolId: number) {
  const owed = (questsByPool[poolId] ?? [])
    .filter(({ typeId }) => QUESTS_DONE_WHILE_AWAY.includes(typeId))
    .flatMap((quest) => removeQuest(player.record, quest));
  mailUnclaimedRewards(player, owed);
  restartQuestPool(player.record, poolId);
}

export interface EventProgress {
  /** The run of the event to which the player's counters belong, or 0. */
  edition: number;
  /** Claims all rewards that were reached but not claimed, and returns them. */
  collect(): ItemCount[];
  /** Resets the counters for a run that has begun. */
  begin(edition: number): void;
}

/**
 * Ends the player's run of an event if it is over: mails the unclaimed rewards, and resets the counters if
 * the next run has begun. Events call this whenever they settle.
 */
export function updateEventRun(
  player: Player,
  row: TableRow<"ActivityConfigData">,
  { edition, collect, begin }: EventProgress,
) {
  const { record } = player;
  const latestEdition = getCurrentEdition(record, row);
  const isRunning = isRunningFor(record, row);
  if (isAheadOfClock(edition) || (isRunning && isSameEdition(row, edition, latestEdition))) return;
  mailUnclaimedRewards(player, collect());
  if (isRunning) begin(latestEdition);
}
