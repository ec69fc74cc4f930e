import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { withValue } from "#scripts/global/facts/with_value";

/** What players call a property. */
export const attrName = (attr: string) => GameDataConst.FightBaseProp[attr]?.name ?? attr;

/** "ATK +230.00%" */
export const attrText = ({ attr, value }: { attr: string; value: number }) =>
  withValue(attrName(attr), `+${(100 * value).toFixed(2)}%`);
