import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import "#scripts/client_core/phone/sdk_event";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { toTokenCoins } from "#scripts/game_data/rules/shop_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { StoreConfigData } from "#scripts/game_data/tables/shop_tables";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { holdPopups, queuePopup } from "#scripts/global/windows/popup_queue";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { offerBinding } from "./bind_offer";
import { areMet, type Condition, parseConditions } from "./conditions";
import { finishPurchase } from "./finish_purchase";
import { gamedata_first_multi_recharge } from "./gamedata_first_multi_recharge";

/** Period in which the purchase limit of a product applies. */
export enum ShopCycleType {
  life = "life",
  perday = "perday",
  perweek = "perweek",
  permonth = "permonth",
}

export type Product = TableRow<"ProductsConfigData">;
export type StoreRow = TableRow<"StoreConfigData">;

const TABLES = [
  "ProductsConfigData",
  "ProductsBSConfigData",
  "StoreConfigData",
  "ProductsDBConfigData",
  "DBListConfigData",
] as const;

const DIAMOND_STORE_ID = 1;
const GIFT_STORE_ID = 2;
const DAY_AND_WEEK_STORE_ID = 3;
const PUSH_GIFT_STORE_ID = 4;
const TOKEN_STORE_ID = 20;

/** Products that players can't buy if they are offered the first recharge in tiers. */
const MULTI_PRODUCTS = ["H5_P20551_jn501", "H5_P20551_grow501", "H5_P20551_jn601"];

/** Row of `GlobalConfigData`: whether all players may pay with token coins. */
const TOKEN_PAY_ROW = 12128;
/** Last version of the app that can't read prices from the store. */
const LAST_APP_WITHOUT_PRICES = 21;
/** Seconds until the window with the purchased items has opened. */
const WINDOW_DELAY_SECONDS = 1;

const sortByPriority = (rows: readonly StoreRow[]) => [...rows].sort((a, b) => a.priority - b.priority);
const getProductId = ({ productId }: StoreRow) => productId;

const conditionByKind: Record<string, ((value: string) => boolean) | undefined> = {
  1: (stage) => getPlayerRecord().MaxProgress >= Number(stage),
  2: (productId) => ShopData.getProductBuyCount(productId) > 0,
  3: (stage) => getPlayerRecord().MaxProgress <= Number(stage),
};

const isMet = ({ kind, value }: Condition) => conditionByKind[kind]?.(value) ?? false;

/** The catalog: what is for sale, to whom and at what price. Also handles completed purchases. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export class ShopData {
  static ProductsConfigData = new ConfigData<Product>();
  static ProductsBSConfigData = new ConfigData<TableRow<"ProductsBSConfigData">>();
  static StoreConfigData = new StoreConfigData();
  static ProductsDBConfigData = new ConfigData<TableRow<"ProductsDBConfigData">>();
  static DBListConfigData = new ConfigData<TableRow<"DBListConfigData">>();
  /** Number of times the player was asked to bind the account since the game started. */
  static checkBindCount = 0;

  static init() {
    subscribeToTables(ShopData, TABLES, ShopData.onTablesLoaded);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, ShopData.checkTokenPay, ShopData);
    const notify = () => Notifier.trigger(GameEventType.GAME_DATA_SHOP);
    register_handler("GamePlayer", "ProductMgr", notify);
    register_handler("ProductItem", "BuyCount", notify);
    Notifier.listen(GameEventType.ON_LOGIN_END, ShopData.requestPrices, ShopData);
    messageManager.listen(ClientProtocols.ShopRechargeNotify, ShopData.onRechargeNotify, ShopData);
  }

  // Products

  static getProductInfo(productId: string) {
    return ShopData.ProductsConfigData.getOne(productId);
  }

  static getProductBSInfo(productId: string) {
    return ShopData.ProductsBSConfigData.getOne(productId);
  }

  static getProductDBInfo(productId: string) {
    return ShopData.ProductsDBConfigData.getOne(productId);
  }

  static getProductBuyCount(productId: string) {
    const product = ShopData.getProductInfo(productId);
    return (product && getPlayerRecord().ProductMgr?.get(product.ID)?.BuyCount) ?? 0;
  }

  /** Maximum number of purchases per cycle; negative if there is no limit. */
  static getProductMaxBuy(productId: string) {
    return ShopData.getProductInfo(productId)?.cycle_count ?? 0;
  }

  static isMultiProduct(productId: string) {
    return MULTI_PRODUCTS.includes(productId);
  }

  /** Whether the product is offered to this player at all. */
  static bShowProduct(productId: string) {
    const row = ShopData.StoreConfigData.getCfgByProductId(productId);
    if (!row?.condition) return true;
    const days = Number.parseInt(row.UnlockServerOpen, 10) || 0;
    const serverAgeMs = ServerTime.getServerTimeMS() - getPlayerRecord().UgcManager.serverOpenTime;
    return serverAgeMs >= days * TIME_ONE_DAY_MSEC && areMet(parseConditions(row.condition), isMet);
  }

  static canBuyProduct(productId: string, skipShowRule = false) {
    if (ShopData.isMultiProduct(productId) && gamedata_first_multi_recharge.isMultiRechargeOpen())
      return false;
    if (!skipShowRule && !ShopData.bShowProduct(productId)) return false;
    const product = ShopData.getProductInfo(productId);
    if (!product) return false;
    return product.cycle_count < 0 || ShopData.getProductBuyCount(productId) < product.cycle_count;
  }

  /** Extra diamonds with the next purchase. */
  static getCurExtraReward(productId: string) {
    const extras = ShopData.getProductBSInfo(productId)?.count ?? [];
    return extras[Math.min(ShopData.getProductBuyCount(productId), extras.length - 1)] ?? 0;
  }

  /** Extra diamonds with each purchase after the first one, which brings more. */
  static getLowestExtra(productId: string) {
    return ShopData.getProductBSInfo(productId)?.count.at(-1) ?? 0;
  }

  // Stores

  static getDiamondShops() {
    return ShopData.StoreConfigData.getProductsByStoreId(DIAMOND_STORE_ID).map(getProductId);
  }

  static getTokenShops() {
    return ShopData.StoreConfigData.getProductsByStoreId(TOKEN_STORE_ID)
      .map(getProductId)
      .filter((id) => ShopData.getProductInfo(id));
  }

  static getDayWeekShops() {
    return ShopData.getCanBuyShopsByStoreId(DAY_AND_WEEK_STORE_ID);
  }

  static getCanBuyGiftShops() {
    const gifts = ShopData.StoreConfigData.getProductsByStoreId(GIFT_STORE_ID);
    return sortByPriority(gifts.filter(({ productId }) => ShopData.canBuyProduct(productId)));
  }

  static getAllPushGiftShops() {
    const gifts = ShopData.StoreConfigData.getProductsByStoreId(PUSH_GIFT_STORE_ID);
    return gifts.filter(({ productId }) => ShopData.canBuyProduct(productId, true));
  }

  static getCanBuyShopsByStoreId(storeId: number | string, includesSoldOut = true) {
    const ids = sortByPriority(ShopData.StoreConfigData.getProductsByStoreId(storeId)).map(getProductId);
    return ids.filter((id) => ShopData.bShowProduct(id) && (includesSoldOut || ShopData.canBuyProduct(id)));
  }

  /** Returns the products of a store that are offered on the player's server. */
  static getProductsByStoreId(storeId: number | string) {
    const server = Number(UserInfo.serverId);
    return ShopData.StoreConfigData.getProductsByStoreId(storeId).filter(({ serverGroup }) => {
      if (serverGroup.length === 0) return true;
      const [first = 0, last = Number.POSITIVE_INFINITY] = serverGroup;
      return server >= first && server <= last;
    });
  }

  static getProductBuyId(rowIds: readonly number[]) {
    return rowIds.flatMap((id) => ShopData.StoreConfigData.getOne(id)?.productId ?? []);
  }

  // Prices

  static getProductPriceCount({ price, us_price }: Pick<Product, "price" | "us_price">) {
    return SystemInfo.useUSDollar ? us_price : price;
  }

  static getProductPricePreFix() {
    return SystemInfo.useUSDollar ? "$" : "￥";
  }

  /** Price in the phone's store; undefined if the store doesn't report prices. */
  static getProductPriceOrPreFix(productId: string) {
    return core.SDK.getProductDetailByProductId(productId);
  }

  static getProductShowPrice(product: Pick<Product, "productId" | "price" | "us_price">) {
    const storePrice = ShopData.getProductPriceOrPreFix(product.productId);
    if (storePrice?.price && storePrice.symbol) return `${storePrice.symbol}${storePrice.price}`;
    return `${ShopData.getProductPricePreFix()}${ShopData.getProductPriceCount(product)}`;
  }

  static getProductsShowPrice(products: readonly Product[], decimals = 2) {
    let symbol = ShopData.getProductPricePreFix();
    let sum = 0;
    for (const product of products) {
      const storePrice = ShopData.getProductPriceOrPreFix(product.productId);
      symbol = storePrice?.symbol || symbol;
      sum += Number(storePrice?.price || ShopData.getProductPriceCount(product));
    }
    return `${symbol}${Number(sum.toFixed(decimals))}`;
  }

  static getAccumulatePrice({ count, us_count }: { count: number; us_count: number }) {
    return SystemInfo.useUSDollar ? us_count : count;
  }

  // Purchases

  /** Called when the server has delivered a product that was paid for in the store. */
  static onRechargeNotify({ ProductId = "", Items = {} }: Partial<Purchase>) {
    finishPurchase(ProductId, Items);
    core.SDK.payingState = 0;
    const product = ShopData.getProductInfo(ProductId);
    if (product) {
      core.SDK.setChargeToChannel(product);
      const name = core.I18N.getCfgString(product.displayName);
      GALog.ga(GAEvent.c_gift, { productId: ProductId, name, stage: GAPropValue.success });
    }
    // Show the purchased items first.
    holdPopups("result", WINDOW_DELAY_SECONDS);
    ShopData.checkBindAccount();
  }

  static checkBindAccount() {
    if (ShopData.checkBindCount > 0 || UserInfo.snsId || !SystemInfo.showBindAccount) return;
    ShopData.checkBindCount = 1;
    queuePopup("question", offerBinding);
  }

  private static onTablesLoaded(tables: LoadedTables) {
    ShopData.ProductsConfigData = new ConfigData(tables.ProductsConfigData, "productId");
    ShopData.ProductsBSConfigData = new ConfigData(tables.ProductsBSConfigData, "productId");
    ShopData.ProductsDBConfigData = new ConfigData(tables.ProductsDBConfigData, "productId");
    ShopData.DBListConfigData = new ConfigData(tables.DBListConfigData);
    ShopData.StoreConfigData = new StoreConfigData(tables.StoreConfigData);
    // Check again once the tables have loaded, because the player's record may load before them.
    ShopData.checkTokenPay();
  }

  private static checkTokenPay() {
    const isOnForAll = (ConfigLoad.GlobalConfigData?.getInt(TOKEN_PAY_ROW) ?? 0) !== 0;
    const playerId = Number(getPlayerRecord().PlayerUid);
    const listed = Object.values(ShopData.DBListConfigData.getAll());
    UserInfo.showTokenPay = isOnForAll || listed.some(({ RoleID }) => RoleID === playerId);
  }

  private static requestPrices() {
    if (Number.parseInt(SystemInfo.appVersion, 10) > LAST_APP_WITHOUT_PRICES) core.SDK.queryProductsDetail();
  }
}

export const getPriceInCoins = ({ price, us_price }: Record<"price" | "us_price", number | string>) =>
  toTokenCoins(Number(SystemInfo.useUSDollar ? us_price : price));

providers.hasCoinsFor = (product) =>
  GameDataPlayer.getItemCount(Const.ITEMS.TokenCoin) >= getPriceInCoins(product);

bus.setModule("ShopData", ShopData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ShopData: typeof ShopData;
  }
}
