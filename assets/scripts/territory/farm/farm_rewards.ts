import { readStacks } from "#scripts/game_data/item_stacks";

/** What an answer has paid, as cells and windows take it. */
export const rewardsIn = (answer: unknown) =>
  readStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
