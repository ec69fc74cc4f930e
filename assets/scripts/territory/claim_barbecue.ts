import { Notifier } from "#scripts/client_core/events/notifier";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** Response `Code` if a barbecue isn't done yet. */
const NOT_DONE_CODE = 2027;

/** Claims the rewards of a barbecue. Returns false if it isn't done yet, or if the request fails. */
export async function claimBarbecue(Type: number) {
  const response = await sendRequestOnce("DomainBBQClaim", { Type, Skip: 0 });
  if (!response || (response.Code && response.Code !== NOT_DONE_CODE)) return false;
  Notifier.trigger(GameEventType.TERRITORY_BBQ_UPDATE);
  if (response.Code) GF.showTip("i18n_11888");
  else {
    showRewards(response.Rewards);
    GF.showTip("i18n_998");
  }
  return !response.Code;
}
