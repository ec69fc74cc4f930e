import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./territory_farm_shop_item";
import "./territory_farm_shop_sell_item";

/** A line of goods. */
@component("territory_farm_shop_cell")
export class TerritoryFarmShopCell extends CommonTableCell {
  override readonly item_name = "territory_farm_shop_item";
}

/** A line of crops that can be sold. */
@component("territory_farm_shop_sell_cell")
export class TerritoryFarmShopSellCell extends CommonTableCell {
  override readonly item_name = "territory_farm_shop_sell_item";
}
