import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import "./handbook_cell";

/** A page of the collection book. */
export abstract class HandbookViewBase extends BaseView {
  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;

  /** Entries of the list, one per cell. */
  protected abstract getEntries(): readonly object[];

  override start() {
    super.start();
    this.list.createCellListByData(this.getEntries());
  }
}
