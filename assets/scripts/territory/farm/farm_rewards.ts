import { parseItemStacks } from "#scripts/game_data/item_stacks";

/** Converts the items in a response to the form that cells and windows expect. */
export const toRewards = (items: unknown) =>
  parseItemStacks(items).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
