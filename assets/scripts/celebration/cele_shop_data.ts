import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/facts/global_functions";
import { ask } from "#scripts/protocol/ask";
import type { CelebrationView } from "./celebration_config";
import { CelebrationData } from "./celebration_data";

/** What the services answer once a shop has closed. The general messages have no words for it. */
const EVENT_OVER = 1613;

const newShelves = () => new GameObjectMap<GameShopRecord>(GameEntity.GameShopRecord);

/** A shop that takes festival items. The services count what was bought in it. */
export class CeleShopData extends CelebrationData {
  override readonly actType: string;
  override readonly viewConfig: CelebrationView = {
    comp: "cele_shop_main_view",
    showShop: false,
    showTime: true,
    help: "CelebrationShop",
  };
  shopRecordMap = newShelves();
  private store = 0;

  constructor(id: number) {
    super();
    this.actType = `CelebrationShop${id}`;
  }

  override initData() {}

  get shopId() {
    this.store ||= this.getEntranceData()[0]?.storeID ?? 0;
    return this.store;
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

  /** Calls back when the shelves are there. */
  async reqGameShopRecord(callback: () => void) {
    const { Code, GoodsData } = await ask("ShopMainInfo", { ShopId: this.shopId });
    if (Code === EVENT_OVER) GF.showTip("i18n_763");
    if (Code || !GoodsData) return;
    this.setGameShopData(GoodsData);
    callback();
  }

  setGameShopData(image: Uint8Array) {
    this.shopRecordMap = newShelves();
    this.shopRecordMap.MsgReadFromBuffer(image);
  }

  getGameShopMap() {
    return this.shopRecordMap;
  }
}

const shops = new Map([9, 14, 15].map((id) => [id, new CeleShopData(id)]));

/** By the id of the shop's entry. */
export const GetCeleShopData = (id: number) => shops.get(id);
