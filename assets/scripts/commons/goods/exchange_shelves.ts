import type { SentImage } from "#scripts/entity/container";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/facts/global_functions";
import { ask } from "#scripts/protocol/ask";
import type { Exchange } from "./common_exchange_window";
import { Possessions } from "./possessions";

/** What a shop gives for what, and how much of it the player may still have; nothing for goods that it doesn't know. */
export function termsOf({ GoodsId, CircleBuyCount, RandomDiscount }: GameShopRecord) {
  const table = ConfigLoad.ExchangeGoodsConfigData;
  const [given, cost] = [table.getFirstExchangeItem(GoodsId), table.getCostItem(GoodsId)];
  if (!given || !cost) return undefined;
  return {
    given,
    cost,
    /** Of one exchange, with the discount of the day. */
    price: table.getPrice(GoodsId, RandomDiscount),
    /** Until the shelves are filled again; 0 or less for no limit. */
    most: table.getField(GoodsId, "limitCount") ?? 0,
    left: Possessions.leftOf(GoodsId, CircleBuyCount),
  };
}

type Terms = Pick<NonNullable<ReturnType<typeof termsOf>>, "given" | "cost" | "price" | "left">;

/** As the window wants it that asks how many. Of goods without a limit, nobody gets more than `largest` at once. */
export const exchangeOf = (
  { given, cost, price, left }: Terms,
  largest: number,
  callback: (count: number) => void,
): Exchange => ({
  costItemId: cost.itemId,
  costItemCount: price,
  exchangeItemId: given.itemId,
  exchangeItemCount: given.count,
  exchangeMaxCount: Math.min(left, largest),
  callback,
});

/** What the services answer once a shop has closed. The general messages have no words for it. */
export const EVENT_OVER = 1613;

/** What lies in a shop that takes items for items, by its goods; without an image empty shelves. */
export function readShelves(image?: SentImage) {
  const shelves = new GameObjectMap<GameShopRecord>(GameEntity.GameShopRecord);
  if (image) shelves.MsgReadFromBuffer(image);
  // A newer version may have put up what this one can't show.
  for (const id of shelves.keys())
    if (!ConfigLoad.ExchangeGoodsConfigData.getOne(Number(id))) shelves.remove(id);
  return shelves;
}

/** The shelves of an event's shop; nothing when it can't be entered. */
export async function visitShop(shopId: number) {
  const { Code, GoodsData } = await ask("ShopMainInfo", { ShopId: shopId });
  if (Code === EVENT_OVER) GF.showTip("i18n_763");
  return Code || !GoodsData ? undefined : readShelves(GoodsData);
}
