import { bus } from "#scripts/client_core/modules/business";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  convertCopies,
  countPurchasesLeft,
  isOwnedOnce,
  isPermanentlyOwned,
} from "#scripts/game_data/rules/possessions";
import type { ItemCount } from "#scripts/game_data/tables/items";

const getPlayer = () => GameDataPlayer.getGamePlayer();

/** Checks what the player already owns, for features that sell or give items. */
export const Possessions = {
  /**
   * Whether the player already owns an item. This includes gloops, although further copies give fragments.
   */
  isOwned(itemId: number) {
    const gloop = GameDataRole.getDataByItemId(itemId);
    const isMet = gloop !== null && GameDataRole.getRoleOwnDataById(gloop.ID) !== undefined;
    return isMet || isPermanentlyOwned(ConfigLoad, getPlayer(), itemId);
  },

  /** Whether the player can own the item only once. */
  isUnique: (itemId: number) => isOwnedOnce(ConfigLoad, itemId),

  /** Number of times that the player can still get an item from a shop. */
  getPurchasesLeft: (goodsId: number, boughtCount: number) =>
    countPurchasesLeft(ConfigLoad, getPlayer(), goodsId, boughtCount),

  /**
   * Returns what the player actually receives for an item. Copies of an item that can't be used twice are
   * converted to gems.
   */
  getActualReward: (gift: ItemCount) => convertCopies(ConfigLoad, getPlayer(), gift),
};

bus.setModule("Possessions", Possessions);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Possessions: typeof Possessions;
  }
}
