import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { ABBREVIATE_FROM, Util } from "#scripts/global/definitions/util";
import { AppConst } from "#scripts/protocol/app_const";

/** Shows the number of tickets left. Returns their item ID. */
export function showTickets(icon: Sprite, count: Label) {
  const { ownCount, dayLimit, ticketId } = ConfigLoad.DungeonListData.getNowCost(AppConst.WestJourneyId);
  GF.setTexture(icon, GF.getLocalItemPath(ticketId));
  count.text = `${Util.formatNumber(ownCount, ABBREVIATE_FROM)}/${dayLimit}`;
  return ticketId;
}
