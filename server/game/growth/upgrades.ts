import { playerProp } from "#scripts/entity/player_props";
import { countOf, pay } from "../bag";
import { takeLoot } from "../fights/loot";
import type { Handlers } from "../handler";
import { COIN } from "../items";
import { isUpgradable } from "../properties";
import { happened } from "../quest_book";
import { Code, Refusal, text, whole } from "../refusal";
import { tables } from "../tables";
import { isPropertyLocked } from "../unlocks";

export const handlers: Handlers = {
  /** Buys as many of the requested levels as the player can pay for. */
  PropUpgrade(player, { PropName, Count, CoinTotal }) {
    const { record } = player;
    takeLoot(player, whole(CoinTotal ?? 0));
    const name = text(PropName);
    const prop = isUpgradable(name) ? playerProp(record, name) : undefined;
    if (!prop) throw new Refusal(Code.NoSuchProperty);
    if (isPropertyLocked(record, name)) throw new Refusal(Code.Locked);
    const { MainPlayerData } = tables;
    const highest = Math.min(prop.Level + whole(Count), MainPlayerData.getPropMaxLevel(name));
    if (prop.Level >= highest) throw new Refusal(Code.HighestLevel);

    let level = prop.Level;
    let price = 0;
    for (; level < highest; level++) {
      const next = price + Math.floor(MainPlayerData.getPropExpend(name, level));
      if (next > countOf(record, COIN)) break;
      price = next;
    }
    if (level === prop.Level) throw new Refusal(Code.TooFewItems);
    pay(record, [{ itemId: COIN, count: price }]);
    happened(record, "strengthen_base_attr_level", level - prop.Level, name);
    prop.Level = level;
  },
};
