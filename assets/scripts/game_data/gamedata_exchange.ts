import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { register_handler } from "#scripts/entity/watchers";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { claim } from "./claim";
import { ConfigLoad } from "./config_load";
import { GameDataPlayer } from "./gamedata_player";

/** Rows of `ExchangeItemsConfigData` that the code refers to by name. */
export const ExchangeItems = {
  /** The daily free diamonds in the shop. */
  everyFreeGem: 1,
};

/** Offers that cost little or nothing, and can be claimed a limited number of times per day or in total. */
export class GameDataExchangeClass {
  init() {
    register_handler("GamePlayer", "ExchangeMgr", (_player, id) => {
      Notifier.trigger(GameEventType.EXCHANGE_ITEM_CHANGE, Number(id));
      // Also trigger the event that all shops with free items use.
      Notifier.trigger(GameEventType.FREE_DIAMOND_REDPOINT);
    });
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
  }

  /** Returns the player's record of an offer. Undefined if it was never claimed. */
  getExchangeData(id: number) {
    return GameDataPlayer.getGamePlayer().ExchangeMgr.get(id);
  }

  getExchangeConfig(id: number) {
    return ConfigLoad.ExchangeItemsConfigData?.getOne(id);
  }

  /** Claims an offer and shows the rewards. */
  exchangeIem(id: number, count = 1) {
    return claim("ExchangeItem", { ExchangeId: id, ExchangeCount: count });
  }

  /** Whether there are free diamonds in the shop. */
  getRedDotState() {
    const offer = this.getExchangeConfig(ExchangeItems.everyFreeGem);
    if (!offer || !core.SystemLock.isUnlock(SystemTargetType.SHOP_ICON)) return false;
    return (this.getExchangeData(offer.ID)?.ExchangeCount ?? 0) < offer.num;
  }

  private onUnlock() {
    Notifier.trigger(GameEventType.FREE_DIAMOND_REDPOINT);
  }
}

export const GameDataExchange = new GameDataExchangeClass();

bus.setModule("GameDataExchange", GameDataExchange);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataExchange: GameDataExchangeClass;
  }
}
