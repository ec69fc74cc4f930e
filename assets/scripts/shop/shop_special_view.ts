import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { getSpecialRows } from "./special_offers";

/** Lists the draws that have a screen of their own, such as for gloops or rings, and links to them. */
@component("shop_special_view")
export class ShopSpecialView extends BaseView {
  static readonly resPath = "prefab/hall/shop/special/shop_special_view";

  @ncg({ path: "list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.TIME_HOURLY, this.onNewHour, this);
  }

  override onEnable() {
    super.onEnable();
    this.list.createCellListByData(getSpecialRows());
  }

  /**
   * Updates the list every hour, because the pool for new players ends at midnight. After that, the list
   * shows the regular pool instead.
   */
  private onNewHour() {
    if (this.node.activeInHierarchy) this.list.createCellListByData(getSpecialRows(), true);
  }
}
