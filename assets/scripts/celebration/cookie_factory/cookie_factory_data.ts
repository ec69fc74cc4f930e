import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { decodeShopGoods, requestShopGoods, SHOP_CLOSED_CODE } from "#scripts/commons/goods/exchange_shop";
import { Possessions } from "#scripts/commons/goods/possessions";
import { isGiftLeft } from "#scripts/commons/shop/gifts";
import { ShopData } from "#scripts/commons/shop/shop_data";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { COOKIE_FACTORY_ROW } from "#scripts/game_data/rules/cookie_rules";
import { ActivityTimeState, ActivityType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

const COOKIE_STORE_ID = 6;

/** The cookie factory, where players exchange cookies for items, with a shop that sells more cookies. */
export class CookieFactoryDataClass extends ActivityData {
  override activityType = ActivityType.COOKIE_FACTORY;
  override lock = SystemTargetType.CookieFactory;
  private shopRecords = decodeShopGoods();

  override init() {
    super.init();
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.initData, this);
    Notifier.listen(GameEventType.EXCHANGE_ITEM_CHANGE, this.onPackClaimed, this);
  }

  override onActOpenStateChange() {
    Notifier.trigger(GameEventType.COOKIEFACTORY_STORE_FREE);
  }

  showWindow() {
    ViewFactory.closeWindow("banner_list_window");
    openWindow("cookie_factory_main_window");
  }

  /** End of the current run, in seconds of server time; 0 if there is none. */
  getEndTime() {
    const time = this.getActivityTime();
    if (!time || time.endTs > 0) return time?.endTs ?? 0;
    const { state, leftTime } = time.getTimeCmpInfo();
    return state === ActivityTimeState.running ? ServerTime.getServerTime() + leftTime : 0;
  }

  // Exchange

  get exchangeStoreId() {
    const stores = Object.values(ConfigLoad.ExchangeStoreConfigData.getAll());
    return stores.find(({ actId }) => actId === COOKIE_FACTORY_ROW)?.ID ?? 0;
  }

  /** Requests the contents of the exchange. Resolves to whether they have arrived. */
  async requestGoods() {
    const records = await requestShopGoods(this.exchangeStoreId);
    this.shopRecords = records ?? this.shopRecords;
    return records !== undefined;
  }

  setGoodsData(snapshot: SentSnapshot) {
    this.shopRecords = decodeShopGoods(snapshot);
  }

  getExchangeGameShopRecordMap() {
    return this.shopRecords;
  }

  /** Number of exchanges left for an item in this run; `Infinity` for items without a limit. */
  getExchangeCount(goodsId: number) {
    const boughtCount = this.shopRecords.get(goodsId)?.CircleBuyCount ?? 0;
    return Possessions.getPurchasesLeft(goodsId, boughtCount);
  }

  hasExchangeCount(goodsId: number) {
    return this.getExchangeCount(goodsId) > 0;
  }

  async exchange(goodsId: number, ExcahngeCount: number) {
    const fields = { ShopId: this.exchangeStoreId, GoodsId: goodsId, ExcahngeCount };
    const response = await sendRequestOnce("ShopExchange", fields);
    if (!response) return;
    if (response.Code === SHOP_CLOSED_CODE) return GF.showTip("i18n_763");
    if (response.Code) return Notifier.trigger(GameEventType.COOKIEFACTORY_EXCHANGE_LIST);
    openWindow("reward_show_window", { rewards: response.ExchangeAwards });
    if (response.GoodsData) this.setGoodsData(response.GoodsData);
    Notifier.trigger(GameEventType.COOKIEFACTORY_EXCHANGE_LIST, goodsId);
  }

  // Shop

  getFreeStoreList() {
    const offers = Object.values(ConfigLoad.ExchangeItemsConfigData.getAll());
    return offers.filter(({ actId }) => actId === COOKIE_FACTORY_ROW);
  }

  hasFreeCount(id: number) {
    return isGiftLeft(GameDataExchange.getExchangeConfig(id));
  }

  getPayStoreLsit() {
    return ShopData.getProductsByStoreId(COOKIE_STORE_ID);
  }

  hasPayCount(productId: string) {
    return ShopData.canBuyProduct(productId);
  }

  isStoreRed() {
    return this.isOpen() && this.getFreeStoreList().some(({ ID }) => this.hasFreeCount(ID));
  }

  private onPackClaimed(id: number) {
    if (!this.getFreeStoreList().some(({ ID }) => ID === id)) return;
    Notifier.trigger(GameEventType.COOKIEFACTORY_STORE_LIST);
    Notifier.trigger(GameEventType.COOKIEFACTORY_STORE_FREE);
  }
}

export const CookieFactoryData = new CookieFactoryDataClass();

bus.setModule("CookieFactoryData", CookieFactoryData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    CookieFactoryData: CookieFactoryDataClass;
  }
}
