import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import "./personal_role_fashion_item";

/** The costumes of a gloop. */
@component("personal_role_fashion_view")
export class PersonalRoleFashionView extends BaseView {
  static readonly resPath = "prefab/hall/personal/role/personal_role_fashion_view";

  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    const refresh = () => this.node.activeInHierarchy && this.list.refreshCells();
    for (const event of ["GAME_DATA_USER", "ROLE_FASHION_UPDATE", "ROLE_FASHION_UNLOCK"] as const)
      Notifier.listen(GameEventType[event], refresh, this);
  }

  initData(rows: readonly TableRow<"FashionConfigData">[], gloopId: number) {
    const sortedRows = rows.toSorted((a, b) => a.Order - b.Order);
    this.list.createCellListByData(sortedRows.map((row) => ({ row, gloopId })));
  }
}
