import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataWelfares } from "./gamedata_welfares";

/**
 * The bundle that includes all daily specials for a week. Its owner claims the day's specials here with one
 * tap.
 */
@component("daily_discount_fixed_Item")
export class DailyDiscountFixedItem extends BaseComponent {
  @ncg("name:lab") nameLabel: Label;
  @ncg("rewards") rewards: Node;
  @ncg({ path: "buy:but", type: "Node" }) buyButton: Node;
  @ncg("buy:but.face.label:lab") priceLabel: Label;
  @ncg({ path: "claim:but", type: "Node" }) claimButton: Node;
  private shownId = "";

  redraw() {
    const bundle = GameDataWelfares.getBundle();
    this.node.active = bundle !== undefined;
    if (!bundle) return;
    const hasBundle = GameDataWelfares.hasBundle();
    this.buyButton.active = !hasBundle;
    this.claimButton.active = hasBundle;
    this.priceLabel.text = ShopData.getProductShowPrice(bundle);
    const isWaiting = GameDataWelfares.getDailySpecials().some(GameDataWelfares.canTakeDaily);
    GF.setNodeGray(this.claimButton, !isWaiting, true);
    if (bundle.productId === this.shownId) return;
    this.shownId = bundle.productId;
    this.nameLabel.text = bundle.displayName;
    showItems(this.rewards, bundle.content);
  }

  @ccg("buy:but")
  onClickBuy() {
    const bundle = GameDataWelfares.getBundle();
    if (bundle && GameDataWelfares.isBuyAllDaily()) GF.gamePay(bundle);
  }

  @ccg("claim:but")
  onClickClaim() {
    void GameDataWelfares.takeDailyGifts(GameDataWelfares.getDailySpecials());
  }
}
