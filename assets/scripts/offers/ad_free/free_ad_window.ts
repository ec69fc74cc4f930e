import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ProductCard } from "#scripts/commons/shop/product_card";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Both cards remove all ads. The more expensive one contains more gems. */
const AD_FREE_PRODUCT_IDS = ["H5_P20551_AD30", "H5_P20551_AD60"];

/** Sells the cards that remove all ads. */
@component("free_ad_window")
export class FreeAdWindow extends PopUp {
  static readonly resPath = "prefab/hall/ad/free_ad_window";

  @ncg({ path: "window.picture", comp: BreatheAnim, type: BreatheAnim }) image: BreatheAnim;
  @ncg({ list: "window.card[1-2]", comp: ProductCard, type: ProductCard }) cards: ProductCard[];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
  }

  override onShow() {
    this.image.play();
    for (const [index, card] of this.cards.entries())
      card.showProduct(ShopData.getProductInfo(AD_FREE_PRODUCT_IDS[index]));
  }

  private onPurchase({ ProductId }: Purchase) {
    if (!AD_FREE_PRODUCT_IDS.includes(ProductId)) return;
    Notifier.trigger(GameEventType.BUY_FREE_AD);
    this.close();
  }
}
