import { readStacks } from "#scripts/game_data/item_stacks";

/** Rewards in a response, in the form that cells and windows expect. */
export const rewardsIn = (answer: unknown) =>
  readStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
