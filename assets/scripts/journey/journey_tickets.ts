import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/facts/global_functions";
import { Util } from "#scripts/global/facts/util";
import { AppConst } from "#scripts/protocol/app_const";

/** Numbers are written out below it. */
const LONG = 10_000;

/** Writes how many tickets are left, and answers which item they are. */
export function showTickets(icon: Sprite, count: Label) {
  const { ownCount, dayLimit, ticketId } = ConfigLoad.DungeonListData.getNowCost(AppConst.WestJourneyId);
  GF.setTexture(icon, GF.getLocalItemPath(ticketId));
  count.text = `${Util.formatNumber(ownCount, LONG)}/${dayLimit}`;
  return ticketId;
}
