import { errorTexts } from "#scripts/game_data/error_texts";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** Redeems a code and shows its rewards. Returns whether it was accepted. */
export async function redeemCode(code: string) {
  const response = await sendRequestOnce("CDK", { Code: code });
  if (!response) return false;
  const { Code = 0, Rewards } = response;
  // There is no error code for an invalid gift code, so any unknown error stands for it.
  if (Code > 0 && !errorTexts[Code]) GF.showTip("i18n_11459");
  if (Code) return false;
  showRewards(Rewards);
  return true;
}
