import { errorTexts } from "#scripts/game_data/error_texts";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GF } from "#scripts/global/facts/global_functions";
import { askOnce } from "#scripts/protocol/ask_once";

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
