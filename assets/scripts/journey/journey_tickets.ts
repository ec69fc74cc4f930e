import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { AppConst } from "#scripts/protocol/app_const";

/** Counts at or above this number are abbreviated. */
const ABBREVIATE_FROM = 10_000;

/** Shows the number of tickets left. Returns their item ID. */
export function showTickets(icon: Sprite, count: Label) {
  const { ownCount, dayLimit, ticketId } = ConfigLoad.DungeonListData.getNowCost(AppConst.WestJourneyId);
  GF.setTexture(icon, GF.getLocalItemPath(ticketId));
  count.text = `${Util.formatNumber(ownCount, ABBREVIATE_FROM)}/${dayLimit}`;
  return ticketId;
}
