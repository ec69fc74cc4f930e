import { getPlayerProp } from "#scripts/entity/player_props";
import { countItem, pay } from "../bag";
import { payFightCoins } from "../fights/loot";
import type { Handlers } from "../handler";
import { COIN_ID } from "../items";
import { isUpgradable } from "../properties";
import { advanceQuests } from "../quest_progress";
import { Code, RequestError, requireInteger, requireText } from "../request_error";
import { tables } from "../tables";
import { isPropertyLocked } from "../unlocks";

export const handlers: Handlers = {
  /** Buys as many of the requested levels as the player can pay for. */
  PropUpgrade(player, { PropName, Count, CoinTotal }) {
    const { record } = player;
    payFightCoins(player, requireInteger(CoinTotal ?? 0));
    const name = requireText(PropName);
    const prop = isUpgradable(name) ? getPlayerProp(record, name) : undefined;
    if (!prop) throw new RequestError(Code.NoSuchProperty);
    if (isPropertyLocked(record, name)) throw new RequestError(Code.Locked);
    const { MainPlayerData } = tables;
    const maxLevel = Math.min(prop.Level + requireInteger(Count), MainPlayerData.getPropMaxLevel(name));
    if (prop.Level >= maxLevel) throw new RequestError(Code.HighestLevel);

    let level = prop.Level;
    let price = 0;
    for (; level < maxLevel; level++) {
      const next = price + Math.floor(MainPlayerData.getPropExpend(name, level));
      if (next > countItem(record, COIN_ID)) break;
      price = next;
    }
    if (level === prop.Level) throw new RequestError(Code.TooFewItems);
    pay(record, [{ itemId: COIN_ID, count: price }]);
    advanceQuests(record, "strengthen_base_attr_level", level - prop.Level, name);
    prop.Level = level;
  },
};
