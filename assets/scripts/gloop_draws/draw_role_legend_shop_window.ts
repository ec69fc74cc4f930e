import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";

const SHELF = 15;

/** Tickets for the legend draw. */
@component("draw_role_legend_shop_window")
export class DrawRoleLegendShopWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/shop/draw_role/draw_role_legend_shop_window";

  override mask = 204;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.list", type: "common_table_view" }) list: CommonTableView;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FrameEvent.TIME_HOURLY, () => this.showProducts(true), this);
  }

  override onShow() {
    this.showProducts();
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }

  private showProducts(keepsPlace = false) {
    this.list.createCellListByData(ShopData.getCanBuyShopsByStoreId(SHELF), keepsPlace);
  }
}
