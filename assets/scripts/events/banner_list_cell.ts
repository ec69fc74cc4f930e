import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import "./banner_list_item_common";

/** A row of the list, with one banner. */
@component("banner_list_cell")
export class BannerListCell extends CommonTableCell {
  override readonly item_name = "banner_list_item_common";

  override updateView(index: number, entry: unknown, view: CommonTableView) {
    super.updateView(index, [entry], view);
  }
}
