import { errorTexts } from "#scripts/game_data/error_texts";
import { readStacks } from "#scripts/game_data/item_stacks";
import { GF } from "#scripts/global/global_functions";
import { openWindow } from "#scripts/global/open_window";
import { askOnce } from "#scripts/protocol/ask_once";

/** Shows what the server has paid. */
export function showRewards(answer: unknown) {
  const rewards = readStacks(answer).map(({ ItemId, Count }) => ({ item: ItemId, count: Number(Count) }));
  if (rewards.length > 0) openWindow("reward_show_window", { rewards });
}

/** Turns a code into what it is worth, and answers whether it was worth anything. */
export async function redeemCode(code: string) {
  const answer = await askOnce("CDK", { Code: code });
  if (!answer) return false;
  const { Code = 0, Rewards } = answer;
  // A code that is wrong has no number of its own among the refusals.
  if (Code > 0 && !errorTexts[Code]) GF.showTip("i18n_11459");
  if (Code) return false;
  showRewards(Rewards);
  return true;
}
