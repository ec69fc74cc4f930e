import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { showItems } from "#scripts/commons/goods/show_items";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PopUp } from "#scripts/global/windows/pop_up";
import gamedata_first_recharge, { FirstRechargeProduct, findPackGloop } from "./gamedata_first_recharge";

/** The single pack for the first recharge, with the gloop that it includes. */
@component("first_recharge_window")
export class FirstRechargeWindow extends PopUp {
  static readonly resPath = "prefab/hall/first_recharge/first_recharge_window";

  override animType = AnimationType.None;

  @ncg({ path: "window.gloop", type: "Skeleton" }) gloop: Skeleton;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.rewards") rewards: Node;
  @ncg("window.listPrice") listPrice: Node;
  @ncg("window.listPrice.price:lab") listPriceLabel: Label;
  @ncg("window.buy:but") buyButton: Button;
  @ncg("window.buy:but.face.label:lab") priceLabel: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.showPrice, this);
  }

  override onShow() {
    gamedata_first_recharge.setWindow(this);
    const gloop = findPackGloop();
    this.nameLabel.text = gloop?.roleName ?? "";
    if (gloop) showFigure(this.gloop, gloop.ID);
    const content = ShopData.getProductInfo(FirstRechargeProduct)?.content ?? [];
    showItems(this.rewards, content);
    this.showPrice();
  }

  override onClose() {
    gamedata_first_recharge.setWindow(null);
  }

  override onHideFinish() {
    RewardItemFactory.putFromParent(this.rewards);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    const product = ShopData.getProductInfo(FirstRechargeProduct);
    if (product && ShopData.canBuyProduct(FirstRechargeProduct)) GF.gamePay(product);
  }

  private showPrice() {
    const product = ShopData.getProductInfo(FirstRechargeProduct);
    if (!product) return;
    const canBuy = ShopData.canBuyProduct(FirstRechargeProduct);
    this.listPrice.active = canBuy;
    this.listPriceLabel.text = getListPriceText(product);
    this.buyButton.interactable = canBuy;
    this.priceLabel.text = canBuy ? ShopData.getProductShowPrice(product) : "i18n_988";
  }
}

/**
 * Price without the discount. A `rebate` of "150%" means that the pack is worth one and a half times its
 * price.
 */
function getListPriceText(product: Product) {
  const { price, symbol } = ShopData.getProductPriceOrPreFix(product.productId) ?? {};
  const cost = Number(price || ShopData.getProductPriceCount(product));
  const worth = (cost * Number.parseInt(product.rebate, 10)) / 100;
  return `${symbol || ShopData.getProductPricePreFix()}${Number(worth.toFixed(2))}`;
}
