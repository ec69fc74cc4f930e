import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A row of three cards. */
@component("linkage_card_page_card_cell")
export class LinkageCardPageCardCell extends CommonTableCell {
  override readonly item_name = "linkage_card_cell_item";
}
