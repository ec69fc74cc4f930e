import { Notifier } from "#scripts/client_core/events/notifier";
import { decodeShopGoods } from "#scripts/commons/goods/exchange_shop";
import type { GameShopRecord } from "#scripts/entity/shop_records";
import { claim } from "#scripts/game_data/claim";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/** ID of the guild shop in `ExchangeStoreConfigData`. */
export const GUILD_SHOP_ID = 1;

interface ShopStock {
  items: GameShopRecord[];
  /** Time of the next restock, in milliseconds; 0 if the shop is never restocked. */
  nextRefresh: number;
}

type StockResponse = ResponseFields<typeof ClientProtocols.ShopMainInfo>;

/** Stock of the exchange shops, as last sent by the server. */
class ExchangeShopsClass {
  private readonly stockByShop = new Map<number, ShopStock>();

  getStock(shopId: number) {
    return this.stockByShop.get(shopId);
  }

  findItem(shopId: number, goodsId: number) {
    return this.stockByShop.get(shopId)?.items.find(({ GoodsId }) => GoodsId === goodsId);
  }

  async load(shopId: number) {
    this.store(shopId, await sendRequestOnce("ShopMainInfo", { ShopId: shopId }));
  }

  async buy(shopId: number, goodsId: number, count: number) {
    const fields = { ShopId: shopId, GoodsId: goodsId, ExcahngeCount: count };
    const response = await claim("ShopExchange", fields);
    if (response) this.store(shopId, response);
    // Reload the stock after a refused purchase, because it may be outdated.
    else await this.load(shopId);
  }

  private store(shopId: number, response: StockResponse | undefined) {
    if (!response?.GoodsData || response.Code) return;
    const goods = decodeShopGoods(response.GoodsData)
      .values()
      .sort((a, b) => a.GoodsId - b.GoodsId);
    const nextRefresh = response.NextRefreshTime ?? this.stockByShop.get(shopId)?.nextRefresh ?? 0;
    this.stockByShop.set(shopId, { items: goods, nextRefresh });
    Notifier.trigger(GameEventType.EXCHANGE_SHOP_STOCK, shopId);
  }
}

export const ExchangeShops = new ExchangeShopsClass();
