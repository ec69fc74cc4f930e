import { component } from "#engine/component";
import type { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { type Gift, getClaimCount } from "./gifts";
import { ProductCard } from "./product_card";
import type { Product } from "./shop_data";

/** A daily free gift, shown in a list of products. */
export type FreeOffer = Gift & { cycle_typeId: "free"; displayName: string };

export type DayOffer = Product | FreeOffer;

const isFree = (offer: DayOffer): offer is FreeOffer => offer.cycle_typeId === "free";

/** A daily or weekly offer. */
@component("shop_day_item1")
export class ShopDayItem1 extends ProductCard {
  @ncg({ path: "free:but", type: "Button" }) freeButton: Button;
  private gift: FreeOffer | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.redraw, this);
  }

  initUI(offer: DayOffer) {
    this.gift = isFree(offer) ? offer : undefined;
    if (!isFree(offer)) return this.showProduct(offer);
    this.product = undefined;
    this.showOffer({ ...offer, label: "", rebate: "" });
    this.redraw();
  }

  @ccg("free:but")
  onClickFree() {
    if (this.gift) void GameDataExchange.exchangeIem(this.gift.ID);
  }

  protected override redraw() {
    const { gift } = this;
    const claimCount = gift ? getClaimCount(gift.ID) : 0;
    const isLeft = gift !== undefined && claimCount < gift.num;
    this.freeButton.node.active = isLeft;
    this.buyButton.node.active = !isLeft;
    if (!gift) return super.redraw();
    this.showLimit(claimCount, gift.num);
    this.buyButton.interactable = false;
    this.priceLabel.text = "i18n_988";
  }
}
