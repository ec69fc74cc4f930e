import { bus } from "#scripts/client_core/modules/business";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import {
  convertCopies,
  countPurchasesLeft,
  isOwnedOnce,
  isPermanentlyOwned,
} from "#scripts/game_data/rules/possessions";
import type { ItemCount } from "#scripts/game_data/tables/items";

/** Checks what the player already owns, for features that sell or give items. */
export const Possessions = {
  /**
   * Whether the player already owns a gloop, or an item that can only be owned once. A box counts as owned if
   * the player owns all of its contents, and each can only be owned once. False for all other items, such as
   * tickets.
   */
  isOwned(itemId: number) {
    const gloop = GameDataRole.getDataByItemId(itemId);
    const isMet = gloop !== null && GameDataRole.getRoleOwnDataById(gloop.ID) !== undefined;
    return isMet || isPermanentlyOwned(ConfigLoad, getPlayerRecord(), itemId);
  },

  /** Whether the player can own the item only once. */
  isUnique: (itemId: number) => isOwnedOnce(ConfigLoad, itemId),

  /**
   * Number of times that the player can still buy an item until the shop is restocked; infinite without a
   * limit, and 0 if another copy would be useless.
   */
  getPurchasesLeft: (goodsId: number, boughtCount: number) =>
    countPurchasesLeft(ConfigLoad, getPlayerRecord(), goodsId, boughtCount),

  /**
   * Returns what the player actually receives for an item. Copies of an item that can't be used twice are
   * converted to gems.
   */
  getActualReward: (gift: ItemCount) => convertCopies(ConfigLoad, getPlayerRecord(), gift),
};

bus.setModule("Possessions", Possessions);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Possessions: typeof Possessions;
  }
}
