import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./territory_farm_shop_item";
import "./territory_farm_shop_sell_item";

/** A row of shop items. */
@component("territory_farm_shop_cell")
export class TerritoryFarmShopCell extends CommonTableCell {
  override readonly item_name = "territory_farm_shop_item";
}

/** A row of crops that the player can sell. */
@component("territory_farm_shop_sell_cell")
export class TerritoryFarmShopSellCell extends CommonTableCell {
  override readonly item_name = "territory_farm_shop_sell_item";
}
