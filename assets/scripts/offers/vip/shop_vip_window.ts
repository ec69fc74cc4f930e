import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { withVipLevels } from "./vip_levels";

const TOKEN_COINS_PAGE = 1;

/** The VIP levels as a window. */
@component("shop_vip_window")
export class ShopVipWindow extends withVipLevels(BaseWindow, "bottom.limit.scrollView.view.layout") {
  static readonly resPath = "prefab/hall/shop/vip/shop_vip_window";
  static override readonly values = ["linePre"];

  override displayType = DisplayType.FullCover;
  override mask = 204;
  override animType = AnimationType.Scale;

  @ccg("top.btn_add")
  onClickAddExp() {
    closeAllWindows();
    Jump.to(JumpTarget.ShopView, { pages: TOKEN_COINS_PAGE });
  }

  @ccg("btn_close")
  onClickClose() {
    this.close();
  }
}
