import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import type { Purchase } from "#scripts/global/facts/event_payloads";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { showPurchase } from "#scripts/global/windows/show_purchase";
import { ShopData } from "./shop_data";

/** Sells one product that is on no shelf, and closes once it is sold. */
export abstract class SingleOfferWindow extends BaseWindow {
  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.rewards") rewards: Node;
  @ncg("window.buy:but.face.label:lab") price: Label;

  protected abstract readonly productId: string;
  /** Told to those who advertised the product. */
  protected abstract readonly bought: EventName;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow() {
    const product = ShopData.getProductInfo(this.productId);
    if (!product) return this.close();
    RewardItemFactory.putFromParent(this.rewards);
    RewardItemFactory.createItems(product.content, { parent: this.rewards });
    this.price.text = ShopData.getProductShowPrice(product);
  }

  @ccg("window.buy:but")
  onClickBuy() {
    const product = ShopData.getProductInfo(this.productId);
    if (product && ShopData.canBuyProduct(this.productId, true)) GF.gamePay(product);
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }

  private onPurchase({ ProductId, rewards }: Purchase) {
    if (ProductId !== this.productId) return;
    Notifier.trigger(this.bought);
    showPurchase(rewards);
    this.close();
  }
}
