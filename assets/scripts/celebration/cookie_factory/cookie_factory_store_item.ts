import { component } from "#engine/component";
import type { Gift } from "#scripts/commons/shop/gifts";
import { ShopData, type StoreRow } from "#scripts/commons/shop/shop_data";
import { type DayOffer, ShopDayItem1 } from "#scripts/commons/shop/shop_day_item1";

export type CookieOffer = { free: true; cfg: Gift } | { free: false; cfg: StoreRow };

/** A pack of cookies. */
@component("cookie_factory_store_item")
export class CookieFactoryStoreItem extends ShopDayItem1 {
  updateView(_index: number, { free, cfg }: CookieOffer) {
    this.initParse();
    const offer: DayOffer | undefined = free
      ? { ...cfg, cycle_typeId: "free", displayName: cfg.name }
      : ShopData.getProductInfo(cfg.productId);
    if (offer) this.initUI(offer);
  }
}
