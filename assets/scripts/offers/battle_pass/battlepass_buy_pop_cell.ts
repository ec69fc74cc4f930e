import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A row of rewards included in a pass. */
@component("battlepass_buy_pop_cell")
export class BattlepassBuyPopCell extends CommonTableCell {
  override readonly item_name = "battlepass_buy_pop_reward_item";
}
