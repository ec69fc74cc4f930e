import { openWindow } from "#scripts/global/windows/open_window";
import { readStacks } from "./item_stacks";

/** Shows what the server has paid. */
export function showRewards(answer: unknown) {
  const rewards = readStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
  if (rewards.length > 0) openWindow("reward_show_window", { rewards });
}
