import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { claim } from "#scripts/game_data/claim";
import { GameEventType } from "#scripts/global/facts/game_event";
import { askOnce } from "#scripts/protocol/ask_once";

/** The guild's own row among the shops. */
export const GUILD_SHOP = 1;

interface Shelves {
  goods: GameShopRecord[];
  /** Milliseconds; 0 where the shelves are never filled again. */
  nextRefresh: number;
}

interface Answer {
  Code?: number;
  NextRefreshTime?: number;
  GoodsData?: Uint8Array;
}

/** What lies in the shops that exchange items, as the server told last. */
class ExchangeShopsClass {
  private readonly shelves = new Map<number, Shelves>();

  shelvesOf(shopId: number) {
    return this.shelves.get(shopId);
  }

  stockOf(shopId: number, goodsId: number) {
    return this.shelves.get(shopId)?.goods.find(({ GoodsId }) => GoodsId === goodsId);
  }

  async visit(shopId: number) {
    this.keep(shopId, await askOnce("ShopMainInfo", { ShopId: shopId }));
  }

  async buy(shopId: number, goodsId: number, count: number) {
    const fields = { ShopId: shopId, GoodsId: goodsId, ExcahngeCount: count };
    this.keep(shopId, await claim("ShopExchange", fields));
  }

  private keep(shopId: number, answer: Answer | undefined) {
    if (!answer?.GoodsData || answer.Code) return;
    const stock = new GameObjectMap<GameShopRecord>(GameEntity.GameShopRecord);
    stock.MsgReadFromBuffer(answer.GoodsData);
    const goods = stock.values().sort((a, b) => a.GoodsId - b.GoodsId);
    const nextRefresh = answer.NextRefreshTime ?? this.shelves.get(shopId)?.nextRefresh ?? 0;
    this.shelves.set(shopId, { goods, nextRefresh });
    Notifier.trigger(GameEventType.EXCHANGE_SHOP_STOCK, shopId);
  }
}

export const ExchangeShops = new ExchangeShopsClass();
