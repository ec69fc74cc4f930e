import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import type { OwnBonus } from "#scripts/game_data/gamedata_goods";
import { Util } from "#scripts/global/definitions/util";
import { withValue } from "#scripts/global/definitions/with_value";

// Texts for the bonuses of items. The tables use a different format for each kind of item.

/** Name of a property, as shown to players. */
export const propName = (prop: string) => GameDataConst.FightBaseProp[prop]?.name ?? prop;

/** Converts 0.0749 to "7.49%". */
export const percent = (fraction: number) => `${Util.formatNumber(100 * fraction)}%`;

/**
 * Text for a property's value. The cooldown is stored as the fraction that remains, but shown as a reduction.
 */
export function propText(prop: string, value: number) {
  const shown = prop === "SkillCDProp" ? 1 - value : value;
  return GameDataConst.FightBaseProp[prop]?.percent ? percent(shown) : Util.formatNumber(shown);
}

/** Returns a text such as "ATK 7.49%". */
export const gearBonus = ({ prop = "", add }: OwnBonus) => withValue(propName(prop), percent(add));

/** Returns a text such as "ATK+230.00%". */
export const pactBonus = ({ attr, value }: { attr: string; value: number }) =>
  `${propName(attr)}+${(100 * value).toFixed(2)}%`;

/** Converts "AttackProp:5%:3|HpProp:5%:3" to one line per bonus, such as "ATK+5%". */
export function levelBonus(bonuses: string) {
  const lines = bonuses.split("|").map((bonus) => {
    const [prop, value] = bonus.split(":");
    return `${propName(prop)}+${value}`;
  });
  return lines.join("\n");
}

/** Converts "AttackProp:0.1,HpProp:0.1" to "ATK +10%  HP +10%". */
export function costumeBonus(bonuses: string, separator = "  ") {
  const texts = bonuses.split(",").flatMap((bonus) => {
    const [prop, value] = bonus.split(":");
    const name = GameDataConst.FightBaseProp[prop]?.name;
    return name ? `${I18N.getCfgString(name)} +${Math.round(100 * Number(value))}%` : [];
  });
  return texts.join(separator);
}
