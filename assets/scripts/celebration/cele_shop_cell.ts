import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A row of items in a shop of the celebration. */
@component("cele_shop_cell")
export class CeleShopCell extends CommonTableCell {
  override readonly item_name = "cele_shop_item";
}
