import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameShopManager } from "#scripts/entity/shop_records";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { CELEBRATION_ROW } from "#scripts/game_data/rules/celebration";
import { GuildSetting } from "#scripts/game_data/rules/guild_rules";
import { countPurchasesLeft } from "#scripts/game_data/rules/possessions";
import { MAX_PER_PURCHASE } from "#scripts/game_data/rules/shop_rules";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { give, pay } from "../bag";
import { findRunningPart } from "../celebration/celebration";
import { requireOpenFactory } from "../celebration/cookie_factory";
import { getDayEnd, getNextWeeklyReset } from "../days";
import type { Handlers } from "../handler";
import { pickIndexByWeight } from "../random";
import { Code, RequestError, requireInteger } from "../request_error";
import { getSetting, tables } from "../tables";
import { isUnlocked } from "../unlocks";

const { ExchangeGoodsConfigData: itemTable, ExchangeStoreConfigData: stores } = tables;

/**
 * Whether a player may enter a shop, by shop ID. Shops of the Gloop Festival aren't listed, because they open
 * with it.
 */
const canEnterByShop: Record<number, ((record: GamePlayer) => boolean) | undefined> = {
  1: (record) => isUnlocked(record, "ExchangeShop") && getSetting(GuildSetting.ShopEnabled) > 0,
  2: (record) => isUnlocked(record, "Artifact"),
  3: requireOpenFactory,
  5: (record) => isUnlocked(record, "LandFarmCrop"),
  101: (record) => isUnlocked(record, "Welfare"),
  102: (record) => isUnlocked(record, "ultimateAdventurer2"),
  103: (record) => isUnlocked(record, "Mount"),
};

/** Returns when a shop is restocked next, by the kind of refresh. */
const getRestockTimeByType: Record<number, (() => number) | undefined> = {
  1: getDayEnd,
  2: getNextWeeklyReset,
};

/**
 * Price factors of the items on sale. Festival items always have the full price. Items that are never
 * restocked also have it, because a discount would last forever.
 */
const PRICE_FACTORS = [1, 0.8, 0.5];
/** Percentage of items with each factor. */
const DISCOUNT_CHANCES = [80, 15, 5];

type Store = TableRow<"ExchangeStoreConfigData">;

const isEventShop = ({ actId }: Store) => actId === CELEBRATION_ROW;
const isNeverRestocked = ({ refreshType }: Store) => refreshType === 0;

/**
 * Returns when a shop is restocked next, in milliseconds, or 0 if it isn't restocked at a fixed time. Throws
 * if the player may not enter.
 */
function getNextRestock(record: GamePlayer, store: Store) {
  if (isEventShop(store)) {
    const run = findRunningPart(record, store.actChildId);
    if (!run) throw new RequestError(Code.EventOver);
    return run.end * 1000;
  }
  if (!canEnterByShop[store.ID]?.(record)) throw new RequestError(Code.Locked);
  return getRestockTimeByType[store.refreshType]?.() ?? 0;
}

function enterShop(record: GamePlayer, value: unknown) {
  const id = requireInteger(value);
  const store = stores.getOne(id);
  if (!store) throw new RequestError(Code.Locked);
  const nextRefresh = getNextRestock(record, store);
  const existingShop = record.ShopMgr.get(id);
  if (existingShop && (existingShop.NextRefreshTime === 0 || clock.now() < existingShop.NextRefreshTime))
    return addMissingItems(existingShop, store);

  const shop = addMissingItems(new GameEntity.GameShopManager(), store);
  shop.NextRefreshTime = nextRefresh;
  record.ShopMgr.add(id, shop);
  return shop;
}

/** Adds missing items, because the tables may have new ones, and some shops are never restocked. */
function addMissingItems(shop: GameShopManager, store: Store) {
  for (const GoodsId of store.goodsID) {
    if (shop.CircleStats.get(GoodsId)) continue;
    const RandomDiscount =
      isEventShop(store) || isNeverRestocked(store) ? 1 : PRICE_FACTORS[pickIndexByWeight(DISCOUNT_CHANCES)];
    shop.CircleStats.getOrCreate(GoodsId, { GoodsId, RandomDiscount });
  }
  return shop;
}

type Shop = ReturnType<typeof enterShop>;

const encodeShopItems = ({ CircleStats }: Shop) =>
  encodeSnapshot(
    Object.fromEntries(CircleStats.keys().map((id) => [id, CircleStats.get(id)?.MsgWriteAll()])),
  );

export const handlers: Handlers = {
  ShopMainInfo({ record }, { ShopId }) {
    const shop = enterShop(record, ShopId);
    return { NextRefreshTime: shop.NextRefreshTime, GoodsData: encodeShopItems(shop) };
  },

  ShopExchange({ record }, { ShopId, GoodsId, ExcahngeCount }) {
    const id = requireInteger(GoodsId);
    const seenStock = record.ShopMgr.get(requireInteger(ShopId))?.CircleStats.get(id);
    const shop = enterShop(record, ShopId);
    const count = requireInteger(ExcahngeCount);
    const stock = shop.CircleStats.get(id);
    const cost = itemTable.getCostItem(id);
    if (!stock || !cost || count < 1 || count > MAX_PER_PURCHASE)
      throw new RequestError(Code.IllegalParameter);
    // The shop may have been restocked since. Don't charge more than the price that the player has seen.
    if (seenStock && seenStock.RandomDiscount < stock.RandomDiscount) throw new RequestError(Code.Wait);
    if (count > countPurchasesLeft(tables, record, id, stock.CircleBuyCount))
      throw new RequestError(Code.SoldOut);
    pay(record, [{ itemId: cost.itemId, count: count * itemTable.getPrice(id, stock.RandomDiscount) }]);
    stock.CircleBuyCount += count;
    const items = itemTable.getExchangeItems(id).map((item) => ({ ...item, count: item.count * count }));
    return { ExchangeAwards: give(record, items), GoodsData: encodeShopItems(shop) };
  },
};
