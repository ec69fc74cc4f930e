import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { sendRequest } from "#scripts/protocol/send_request";
import type { Exchange } from "./common_exchange_window";
import { Possessions } from "./possessions";

/** Returns the price and the stock of an item in a shop; undefined for an unknown item. */
export function getOfferTerms({ GoodsId, CircleBuyCount, RandomDiscount }: GameShopRecord) {
  const table = ConfigLoad.ExchangeGoodsConfigData;
  const given = table.getFirstExchangeItem(GoodsId);
  const cost = table.getCostItem(GoodsId);
  if (!given || !cost) return undefined;
  return {
    given,
    cost,
    /** Price of one exchange, with today's discount. */
    price: table.getPrice(GoodsId, RandomDiscount),
    /** Maximum number of purchases until the next restock; 0 or less for no limit. */
    maxCount: table.getField(GoodsId, "limitCount") ?? 0,
    left: Possessions.getPurchasesLeft(GoodsId, CircleBuyCount),
  };
}

type Terms = Pick<NonNullable<ReturnType<typeof getOfferTerms>>, "given" | "cost" | "price" | "left">;

/**
 * Returns the parameters of the exchange window. `maxPerPurchase` is the maximum number of exchanges in one
 * go, even if the shop allows more.
 */
export const createExchange = (
  { given, cost, price, left }: Terms,
  maxPerPurchase: number,
  callback: (count: number) => void,
): Exchange => ({
  costItemId: cost.itemId,
  costItemCount: price,
  exchangeItemId: given.itemId,
  exchangeItemCount: given.count,
  exchangeMaxCount: Math.min(left, maxPerPurchase),
  callback,
});

/** Response code for a closed shop. The general error messages have no text for it. */
export const SHOP_CLOSED_CODE = 1613;

/** Reads the contents of an exchange shop, by goods ID. Without a snapshot, the shop is empty. */
export function decodeShopGoods(snapshot?: SentSnapshot) {
  const goods = new GameObjectMap<GameShopRecord>(GameEntity.GameShopRecord);
  if (snapshot) goods.MsgReadFromBuffer(snapshot);
  // Skip items that a newer version has added, because this one can't show them.
  for (const id of goods.keys()) if (!ConfigLoad.ExchangeGoodsConfigData.getOne(Number(id))) goods.remove(id);
  return goods;
}

/** Requests the contents of an event's shop; undefined if it can't be entered. */
export async function requestShopGoods(shopId: number) {
  const { Code, GoodsData } = await sendRequest("ShopMainInfo", { ShopId: shopId });
  if (Code === SHOP_CLOSED_CODE) GF.showTip("i18n_763");
  return Code || !GoodsData ? undefined : decodeShopGoods(GoodsData);
}
