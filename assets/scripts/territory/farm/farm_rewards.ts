import { parseItemStacks } from "#scripts/game_data/item_stacks";

/** Converts the items in a response to the form that cells and windows expect. */
export const rewardsIn = (answer: unknown) =>
  parseItemStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
