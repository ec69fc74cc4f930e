import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./partner_item";

/** A row of pets. */
@component("partner_cell")
export class PartnerCell extends CommonTableCell {
  override readonly item_name = "partner_item";
}
