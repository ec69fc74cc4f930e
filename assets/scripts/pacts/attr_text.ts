import { GameDataConst } from "#scripts/game_data/gamedata_const";

/** What players call a property. */
export const attrName = (attr: string) => GameDataConst.FightBaseProp[attr]?.name ?? attr;

/** "ATK+230.00%" */
export const attrText = ({ attr, value }: { attr: string; value: number }) =>
  `${attrName(attr)}+${(100 * value).toFixed(2)}%`;
