import { Notifier } from "#scripts/client_core/events/notifier";
import { decodeShopGoods } from "#scripts/commons/goods/exchange_shop";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { claim } from "#scripts/game_data/claim";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** ID of the guild shop in `ExchangeStoreConfigData`. */
export const GUILD_SHOP = 1;

interface ShopStock {
  goods: GameShopRecord[];
  /** Time of the next restock, in milliseconds; 0 if the shop is never restocked. */
  nextRefresh: number;
}

type Answer = ResponseFields<typeof ClientProtocols.ShopMainInfo>;

/** Stock of the exchange shops, as last sent by the server. */
class ExchangeShopsClass {
  private readonly shelves = new Map<number, ShopStock>();

  shelvesOf(shopId: number) {
    return this.shelves.get(shopId);
  }

  stockOf(shopId: number, goodsId: number) {
    return this.shelves.get(shopId)?.goods.find(({ GoodsId }) => GoodsId === goodsId);
  }

  async load(shopId: number) {
    this.keep(shopId, await sendRequestOnce("ShopMainInfo", { ShopId: shopId }));
  }

  async buy(shopId: number, goodsId: number, count: number) {
    const fields = { ShopId: shopId, GoodsId: goodsId, ExcahngeCount: count };
    const response = await claim("ShopExchange", fields);
    if (response) this.keep(shopId, response);
    // Reload the stock after a refused purchase, because it may be outdated.
    else await this.load(shopId);
  }

  private keep(shopId: number, response: Answer | undefined) {
    if (!response?.GoodsData || response.Code) return;
    const goods = decodeShopGoods(response.GoodsData)
      .values()
      .sort((a, b) => a.GoodsId - b.GoodsId);
    const nextRefresh = response.NextRefreshTime ?? this.shelves.get(shopId)?.nextRefresh ?? 0;
    this.shelves.set(shopId, { goods, nextRefresh });
    Notifier.trigger(GameEventType.EXCHANGE_SHOP_STOCK, shopId);
  }
}

export const ExchangeShops = new ExchangeShopsClass();
