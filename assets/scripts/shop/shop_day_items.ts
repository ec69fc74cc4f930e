import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { type DayOffer, ShopDayItem1 } from "#scripts/commons/shop/shop_day_item1";
import { ShopDayItemBase } from "./shop_day_item_base";

const containsItem = (itemId?: number) => (offer: DayOffer) =>
  itemId === undefined || offer.content.some((entry) => entry.startsWith(`${itemId}:`));

/**
 * Base class for a row of offers, one per slot. If `initData` gets an `itemId`, only offers that contain the
 * item are shown.
 */
abstract class DayOffers extends ShopDayItemBase<DayOffer[]> {
  protected abstract readonly items: ShopDayItem1[];

  override initData({ itemData }: { itemData: DayOffer[] }, itemId?: number) {
    const offers = itemData.filter(containsItem(itemId));
    for (const [index, card] of this.items.entries()) {
      const offer = offers[index];
      card.node.active = offer !== undefined;
      if (offer) card.initUI(offer);
    }
  }
}

/** Two small offers side by side. */
@component("shop_day_item4")
export class ShopDayItem4 extends DayOffers {
  static readonly resPath = "prefab/hall/shop/day/shop_day_item4";

  override numH = 292;
  @ncg({ list: "card[1-2]", comp: ShopDayItem1, type: ShopDayItem1 })
  protected override readonly items: ShopDayItem1[];
}

/** A large offer that needs the whole row. */
@component("shop_day_item5")
export class ShopDayItem5 extends DayOffers {
  static readonly resPath = "prefab/hall/shop/day/shop_day_item5";

  override numH = 214;
  @ncg({ list: "card[1-1]", comp: ShopDayItem1, type: ShopDayItem1 })
  protected override readonly items: ShopDayItem1[];
}
