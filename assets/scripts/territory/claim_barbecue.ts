import { Notifier } from "#scripts/client_core/events/notifier";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** Response `Code` if a barbecue isn't done yet. */
const NOT_DONE = 2027;

/** Claims the rewards of a barbecue. Returns whether it was done. */
export async function claimBarbecue(Type: number) {
  const answer = await sendRequestOnce("DomainBBQClaim", { Type, Skip: 0 });
  if (!answer || (answer.Code && answer.Code !== NOT_DONE)) return false;
  Notifier.trigger(GameEventType.TERRITORY_BBQ_UPDATE);
  if (answer.Code) GF.showTip("i18n_11888");
  else {
    showRewards(answer.Rewards);
    GF.showTip("i18n_998");
  }
  return !answer.Code;
}
