import { isSameEdition } from "#scripts/game_data/rules/event_times";
import type { ItemCount } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { editionFor, isRunningFor, isYetToCome } from "./events/event_times";
import { sendMail } from "./mail";
import type { Player } from "./player";
import { closeQuest, openPool } from "./quest_book";
import { questsByPool } from "./tables";

/** The mail "You left these behind." */
const FORGOTTEN = 6;

/** Mails a player what they earned but didn't claim in time. */
export function sendLeftovers(player: Player, items: readonly ItemCount[]) {
  if (items.some(({ count }) => count > 0)) sendMail(player, FORGOTTEN, items);
}

/** Quest types that can be completed while the player is away: a friend names them, or the guild war ends. */
const DONE_UNSEEN = ["invite_friend", "gvg_score"];

/** Restarts a pool's quests, and mails the rewards that the player may have missed. */
export function renewPool(player: Player, poolId: number) {
  const owed = (questsByPool[poolId] ?? [])
    .filter(({ typeId }) => DONE_UNSEEN.includes(typeId))
    .flatMap((quest) => closeQuest(player.record, quest));
  sendLeftovers(player, owed);
  openPool(player.record, poolId);
}

export interface EventProgress {
  /** The run of the event to which the player's counters belong, or 0. */
  edition: number;
  /** Claims everything that was reached but not claimed, and returns it. */
  collect(): ItemCount[];
  /** Resets the counters for a run that has begun. */
  begin(edition: number): void;
}

/**
 * Moves a player from one run of an event to the next: mails what was left unclaimed, and resets the
 * counters. Every event with counters of its own calls this whenever it settles.
 */
export function followEvent(
  player: Player,
  row: TableRow<"ActivityConfigData">,
  { edition, collect, begin }: EventProgress,
) {
  const { record } = player;
  const latest = editionFor(record, row);
  const isOn = isRunningFor(record, row);
  if (isYetToCome(edition) || (isOn && isSameEdition(row, edition, latest))) return;
  sendLeftovers(player, collect());
  if (isOn) begin(latest);
}
