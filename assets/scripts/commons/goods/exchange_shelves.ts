import type { SentImage } from "#scripts/entity/container";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/facts/global_functions";
import { ask } from "#scripts/protocol/ask";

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
