import { parseItemStacks } from "#scripts/game_data/item_stacks";

/** Rewards in a response, in the form that cells and windows expect. */
export const rewardsIn = (answer: unknown) =>
  parseItemStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
