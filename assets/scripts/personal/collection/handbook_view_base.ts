import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataHandbook, type HandbookType } from "./gamedata_handbook";
import "./handbook_cell";

/** A page of the collection book: the units of one kind. */
export abstract class HandbookViewBase extends BaseView {
  abstract readonly kind: HandbookType;

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;

  override start() {
    super.start();
    this.list.createCellListByData(GameDataHandbook.getUnits(this.kind));
  }
}
