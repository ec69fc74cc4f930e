import { decodeShopGoods, requestShopGoods } from "#scripts/commons/goods/exchange_shop";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { CelebrationView } from "./celebration_config";
import { CelebrationData } from "./celebration_data";

/** A shop in which players pay with festival items. The server counts the purchases. */
export class CeleShopData extends CelebrationData {
  override readonly actType: string;
  override readonly viewConfig: CelebrationView = {
    comp: "cele_shop_main_view",
    showShop: false,
    showTime: true,
    help: "CelebrationShop",
  };
  shopRecordMap = decodeShopGoods();
  private cachedShopId = 0;

  constructor(id: number) {
    super();
    this.actType = `CelebrationShop${id}`;
  }

  override initData() {}

  get shopId() {
    this.cachedShopId ||= this.getEntranceData()[0]?.storeID ?? 0;
    return this.cachedShopId;
  }

  getCeleGoodsReward(goodsId: number) {
    return ConfigLoad.ExchangeGoodsConfigData.getExchangeItems(goodsId);
  }

  getCeleGoodsConfig(goodsId: number) {
    return ConfigLoad.ExchangeGoodsConfigData.getOne(goodsId);
  }

  getShopConfig() {
    return ConfigLoad.ExchangeStoreConfigData.getOne(this.shopId);
  }

  /** Requests the contents of the shop. `callback` is called once they have arrived. */
  async reqGameShopRecord(callback: () => void) {
    const records = await requestShopGoods(this.shopId);
    if (!records) return;
    this.shopRecordMap = records;
    callback();
  }

  setGameShopData(snapshot: SentSnapshot) {
    this.shopRecordMap = decodeShopGoods(snapshot);
  }

  getGameShopMap() {
    return this.shopRecordMap;
  }
}

const shops = new Map([9, 14, 15].map((id) => [id, new CeleShopData(id)]));

/** Returns the shop for the ID of a `CelebrationPart`. */
export const GetCeleShopData = (id: number) => shops.get(id);
