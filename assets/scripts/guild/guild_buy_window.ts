import { component } from "#engine/component";
import { CommonExchangeWindow, type Exchange } from "#scripts/commons/goods/common_exchange_window";
import { createExchange, getOfferTerms } from "#scripts/commons/goods/exchange_shop";
import { ExchangeShops } from "./exchange_shops";

/** Maximum number of times that an item can be bought in one go, even if the shop allows more. */
const MAX_PER_PURCHASE = 100;

interface Purchase {
  shopId: number;
  /** ID of a row of `ExchangeGoodsConfigData`. */
  productId: number;
}

/** Asks how many of a shop item the player wants to buy. */
@component("guild_buy_window")
export class GuildBuyWindow extends CommonExchangeWindow {
  static override readonly resPath = "prefab/hall/guild/guild_buy_window";

  protected override getExchange({ shopId, productId }: Purchase): Exchange | undefined {
    const stock = ExchangeShops.findItem(shopId, productId);
    const terms = stock && getOfferTerms(stock);
    return (
      terms && createExchange(terms, MAX_PER_PURCHASE, (count) => ExchangeShops.buy(shopId, productId, count))
    );
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    guild_buy_window: Purchase;
  }
}
