import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";

const PRODUCT_ID = "H5_P20551_AutoBless_30";

/** Sells the permanent blessings, which aren't on any shop page. Closes after the purchase. */
@component("auto_blessing_window")
export class AutoBlessingWindow extends PopUp {
  static readonly resPath = "prefab/hall/blessing/auto_blessing_window";

  @ncg("window.rewards") rewards: Node;
  @ncg("window.buy:but.face.label:lab") price: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow() {
    const product = ShopData.getProductInfo(PRODUCT_ID);
    if (!product) return this.close();
    showItems(this.rewards, product.content);
    this.price.text = ShopData.getProductShowPrice(product);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    const product = ShopData.getProductInfo(PRODUCT_ID);
    if (product && ShopData.canBuyProduct(PRODUCT_ID, true)) GF.gamePay(product);
  }

  private onPurchase({ ProductId }: Purchase) {
    if (ProductId !== PRODUCT_ID) return;
    Notifier.trigger(GameEventType.BUY_AUTO_BLESSING);
    this.close();
  }
}
