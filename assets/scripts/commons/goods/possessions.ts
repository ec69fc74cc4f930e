import { bus } from "#scripts/client_core/modules/business";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  convertCopies,
  isOwnedForGood,
  isOwnedOnce,
  leftOnShelf,
} from "#scripts/game_data/rules/possessions";
import type { ItemCount } from "#scripts/game_data/tables/items";

const player = () => GameDataPlayer.getGamePlayer();

/** What the player already owns, for features that offer more. */
export const Possessions = {
  /** Includes gloops, although further copies bring fragments. */
  isOwned(itemId: number) {
    const gloop = GameDataRole.getDataByItemId(itemId);
    const isMet = gloop !== null && GameDataRole.getRoleOwnDataById(gloop.ID) !== undefined;
    return isMet || isOwnedForGood(ConfigLoad, player(), itemId);
  },

  /** Whether the player can only use one copy. */
  isHadOnce: (itemId: number) => isOwnedOnce(ConfigLoad, itemId),

  /** How many more of a shop's item the player may have. */
  leftOf: (goodsId: number, bought: number) => leftOnShelf(ConfigLoad, player(), goodsId, bought),

  /** What the player gets for a gift. Copies of something that can't be used twice are paid in gems. */
  worthOf: (gift: ItemCount) => convertCopies(ConfigLoad, player(), gift),
};

bus.setModule("Possessions", Possessions);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Possessions: typeof Possessions;
  }
}
