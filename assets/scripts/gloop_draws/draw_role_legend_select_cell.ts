import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A row of legendary gloops. */
@component("draw_role_legend_select_cell")
export class DrawRoleLegendSelectCell extends CommonTableCell {
  override readonly item_name = "draw_role_legend_select_item";
}
