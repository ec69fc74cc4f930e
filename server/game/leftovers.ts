import { isSameEdition } from "#scripts/game_data/rules/event_times";
import type { ItemCount } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { editionFor, isRunningFor, isYetToCome } from "./events/event_times";
import { sendMail } from "./mail";
import type { Player } from "./player";
import { closeQuest, openPool } from "./quest_book";
import { questsByPool } from "./tables";

/** "You left these behind." */
const FORGOTTEN = 6;

/** What a player has reached stays his, also when he was not there to claim it in time. */
export function sendLeftovers(player: Player, items: readonly ItemCount[]) {
  if (items.some(({ count }) => count > 0)) sendMail(player, FORGOTTEN, items);
}

/** What may be done while the player is away: a friend names him, or the guild war ends. */
const DONE_UNSEEN = ["invite_friend", "gvg_score"];

/** Begins a pool's quests anew, and sends what he may have missed of the last ones. */
export function renewPool(player: Player, poolId: number) {
  const owed = (questsByPool[poolId] ?? [])
    .filter(({ typeId }) => DONE_UNSEEN.includes(typeId))
    .flatMap((quest) => closeQuest(player.record, quest));
  sendLeftovers(player, owed);
  openPool(player.record, poolId);
}

export interface EventProgress {
  /** The run of the event that the player's counters belong to; 0 for none. */
  edition: number;
  /** Claims all that was reached and not claimed yet, and tells what it is. */
  collect(): ItemCount[];
  /** Counts anew, for a run that has begun. */
  begin(edition: number): void;
}

/**
 * Leads a player through the runs of an event: once one is over, what he left behind is sent to him, and he begins
 * the next one anew. Every event with counters of its own asks this whenever it settles.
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
