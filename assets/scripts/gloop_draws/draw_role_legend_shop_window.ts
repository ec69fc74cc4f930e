import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";

const TICKET_STORE_ID = 15;

/** Shop with tickets for the Legend Summon. */
@component("draw_role_legend_shop_window")
export class DrawRoleLegendShopWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_legend_shop_window";

  override animType = AnimationType.None;

  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.TIME_HOURLY, () => this.showProducts(true), this);
  }

  override onShow() {
    this.showProducts();
  }

  private showProducts(keepsScrollPosition = false) {
    this.list.createCellListByData(ShopData.getCanBuyShopsByStoreId(TICKET_STORE_ID), keepsScrollPosition);
  }
}
