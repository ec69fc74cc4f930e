import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import { getPriceInCoins } from "#scripts/commons/shop/shop_data";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { Const } from "#scripts/global/definitions/const2";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Product } from "#scripts/global/windows/game_windows";
import { PopUp } from "#scripts/global/windows/pop_up";
import { payWithCoins } from "./token_payment";

interface TokenPurchase {
  prodInfo: Product;
  /** Additional data that the seller passes to the store. Not used here. */
  extra?: object;
  successCallback?(): void;
}

/** Asks whether to pay for a product with token coins. */
@component("token_coin_pay_window")
export class TokenCoinPayWindow extends PopUp {
  static readonly resPath = "prefab/common/token_coin_pay_window";

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.board.goods") goods: Node;
  @ncg("window.buttons.pay:but.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("window.buttons.pay:but.face.cost.cost:lab") price: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow({ prodInfo }: TokenPurchase) {
    this.title.text = prodInfo.displayName;
    this.price.text = String(getPriceInCoins(prodInfo));
    GF.setTexture(this.costIcon, GameDataGoods.getItemIconPath(Const.ITEMS.TokenCoin));
    showItems(this.goods, prodInfo.content);
  }

  @ccg("window.buttons.pay:but")
  async onClickPay() {
    const { prodInfo, successCallback } = this.purchase;
    const isPaid = await payWithCoins(prodInfo.productId, () => this.close());
    if (isPaid) successCallback?.();
  }

  @ccg("window.buttons.cancel:but")
  onClickCancel() {
    this.close();
  }

  private get purchase() {
    return this.showParam as unknown as TokenPurchase;
  }

  /**
   * Closes the window when the product arrives. On a slow connection the player may have opened it again, and
   * would pay twice.
   */
  private onPurchase({ ProductId }: Purchase) {
    if (ProductId === this.purchase.prodInfo.productId) this.close();
  }
}
