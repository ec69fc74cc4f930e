import { bus } from "#scripts/client_core/modules/business";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { isHadOnce, isOwnedForGood, leftOnShelf, withCopiesPaid } from "#scripts/game_data/rules/possessions";
import type { ItemCount } from "#scripts/game_data/tables/items";

const player = () => GameDataPlayer.getGamePlayer();

/** What the player has already, for whoever offers him more. */
export const Possessions = {
  /** Gloops too, although further ones bring fragments. */
  isOwned(itemId: number) {
    const gloop = GameDataRole.getDataByItemId(itemId);
    const isMet = gloop !== null && GameDataRole.getRoleOwnDataById(gloop.ID) !== undefined;
    return isMet || isOwnedForGood(ConfigLoad, player(), itemId);
  },

  /** One is all that he can use. */
  isHadOnce: (itemId: number) => isHadOnce(ConfigLoad, itemId),

  /** How many more he may have of a shop's goods. */
  leftOf: (goodsId: number, bought: number) => leftOnShelf(ConfigLoad, player(), goodsId, bought),

  /** What a gift will bring him. */
  worthOf: (gift: ItemCount) => withCopiesPaid(ConfigLoad, player(), gift),
};

bus.setModule("Possessions", Possessions);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Possessions: typeof Possessions;
  }
}
