import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { withVipLevels } from "./vip_levels";

const GIFTS_PAGE = 2;

/**
 * The VIP levels as a shop page. It replaces the page with token coins for players who can't pay with them.
 */
@component("shop_vip_view")
export class ShopVipView extends withVipLevels(BaseView, "bottom.limit.layout") {
  static readonly resPath = "prefab/hall/shop/vip/shop_vip_view";
  static override readonly values = ["linePre"];

  @ccg("top.btn_add")
  onClickAddExp() {
    Jump.to(JumpTarget.ShopView, { pages: GIFTS_PAGE });
  }
}
