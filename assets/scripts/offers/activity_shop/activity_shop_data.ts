import { ShopData } from "#scripts/commons/shop/shop_data";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** Products that provide an event's currency. */
class ActivityShopDataClass {
  private actId = 0;

  setActId(actId: number) {
    this.actId = actId;
  }

  /** Product IDs in the event's order. Sold-out ones come last, or are removed without `finishShow`. */
  getCurCanBuyProductId(): string[] {
    const rows = Object.values(ConfigLoad.ActivityStoreConfigData.getAll());
    const canBuy = ({ productId }: { productId: string }) => ShopData.canBuyProduct(productId, true);
    return rows
      .filter((row) => row.actID === this.actId && (row.finishShow || canBuy(row)))
      .sort((a, b) => Number(canBuy(b)) - Number(canBuy(a)) || a.priority - b.priority)
      .map(({ productId }) => productId);
  }
}

export const ActivityShopData = new ActivityShopDataClass();
