import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { BaseWindow } from "#scripts/client_core/base_window";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { Notifier } from "#scripts/client_core/notifier";
import { AnimationType } from "#scripts/client_core/ui_enum";
import type { Purchase } from "#scripts/global/event_payloads";
import { GameEventType } from "#scripts/global/game_event";
import { GF } from "#scripts/global/global_functions";
import { openWindow } from "#scripts/global/open_window";
import { RewardItemFactory } from "#scripts/global/reward_item_factory";
import { ShopData } from "#scripts/shop/shop_data";

const CARD = "H5_P20551_AD60";

/** Sells the card whose owner never has to watch an ad again. */
@component("free_ad_window")
export class FreeAdWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/ad/free_ad_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.rewards") rewards: Node;
  @ncg("window.buy:but.face.label:lab") price: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow() {
    const card = ShopData.getProductInfo(CARD);
    if (!card) return this.close();
    RewardItemFactory.putFromParent(this.rewards);
    RewardItemFactory.createItems(card.content, { parent: this.rewards });
    this.price.text = ShopData.getProductShowPrice(card);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    const card = ShopData.getProductInfo(CARD);
    if (card && ShopData.canBuyProduct(CARD, true)) GF.gamePay(card);
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }

  private onPurchase({ ProductId, rewards }: Purchase) {
    if (ProductId !== CARD) return;
    Notifier.trigger(GameEventType.BUY_FREE_AD);
    openWindow("reward_show_window", { rewards });
    this.close();
  }
}
