import { GameDataConst } from "#scripts/game_data/gamedata_const";
import type { OwnBonus } from "#scripts/game_data/gamedata_goods";
import { Util } from "#scripts/global/facts/util";
import { withValue } from "#scripts/global/facts/with_value";

/** 0.0749 is 7.49 %. */
export const percent = (share: number) => `${Util.formatNumber(100 * share)}%`;

/** How high a property is. The cooldown's is what is left of it, while its name speaks of what is gone. */
export function propText(prop: string, value: number) {
  const shown = prop === "SkillCDProp" ? 1 - value : value;
  return GameDataConst.FightBaseProp[prop]?.percent ? percent(shown) : Util.formatNumber(shown);
}

/** "ATK 7.49%" */
export const bonusText = ({ prop = "", add }: OwnBonus) =>
  withValue(GameDataConst.FightBaseProp[prop]?.name ?? "", percent(add));
