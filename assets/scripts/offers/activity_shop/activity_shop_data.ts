import { ShopData } from "#scripts/commons/shop/shop_data";
import { ConfigLoad } from "#scripts/game_data/config_load";

/** Products that provide an event's currency. */
class ActivityShopDataClass {
  private actId = 0;

  setActId(actId: number) {
    this.actId = actId;
  }

  /**
   * Returns the IDs of the event's products, lowest `priority` first. Sold-out products come last, but only
   * those with `finishShow` in the table are included.
   */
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
