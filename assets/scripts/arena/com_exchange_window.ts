import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { CommonExchangeWindow, type Exchange } from "#scripts/commons/goods/common_exchange_window";
import { getClaimCount } from "#scripts/commons/shop/gifts";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { parseItems } from "#scripts/game_data/tables/items";

/** Sells one of the offers that are limited per day, such as tickets. */
@component("com_exchange_window")
export class ComExchangeWindow extends CommonExchangeWindow {
  static override readonly resPath = "prefab/common/com_exchange_window";

  @ncg("window.left:lab") remainingLabel: Label;

  protected override getExchange(exchangeId: number): Exchange | undefined {
    const offer = GameDataExchange.getExchangeConfig(exchangeId);
    if (!offer) return undefined;
    const [cost] = parseItems(offer.consume);
    const [content] = parseItems(offer.content);
    const remainingCount = Math.max(0, offer.num - getClaimCount(exchangeId));
    this.remainingLabel.text = `i18n_31460021(${remainingCount})`;
    return {
      costItemId: cost.itemId,
      costItemCount: cost.count,
      exchangeItemId: content.itemId,
      exchangeItemCount: content.count,
      exchangeMaxCount: remainingCount,
      callback: (count) => GameDataExchange.exchangeIem(exchangeId, count),
    };
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    /** Row ID in `ExchangeItemsConfigData`. */
    com_exchange_window: number;
  }
}
