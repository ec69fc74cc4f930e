import type { GamePlayer } from "#scripts/entity/game_player";

/** By item. */
type Spending = Map<number, number>;

const open = new WeakMap<GamePlayer, Spending>();

/** Remembers what a player has used up, for the season that rewards it when it settles. */
export function noteSpending(record: GamePlayer, itemId: number, count: number) {
  const spending: Spending = open.get(record) ?? new Map();
  spending.set(itemId, (spending.get(itemId) ?? 0) + count);
  open.set(record, spending);
}

/** What was used up since this was last asked. */
export function takeSpending(record: GamePlayer): Spending {
  const spending = open.get(record);
  open.delete(record);
  return spending ?? new Map();
}
