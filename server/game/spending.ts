import type { GamePlayer } from "#scripts/entity/game_player";

/** Amounts by item ID. */
type Spending = Map<number, number>;

const spendingByRecord = new WeakMap<GamePlayer, Spending>();

/**
 * Records what a player has spent. The adventurer event converts it into points with the player's next
 * update.
 */
export function noteSpending(record: GamePlayer, itemId: number, count: number) {
  const spending: Spending = spendingByRecord.get(record) ?? new Map();
  spending.set(itemId, (spending.get(itemId) ?? 0) + count);
  spendingByRecord.set(record, spending);
}

/** Returns what was spent since the last call. */
export function takeSpending(record: GamePlayer): Spending {
  const spending = spendingByRecord.get(record);
  spendingByRecord.delete(record);
  return spending ?? new Map();
}
