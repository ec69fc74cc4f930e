import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import type { OwnBonus } from "#scripts/game_data/gamedata_goods";
import { formatPropertyValue } from "#scripts/global/definitions/format_property_value";
import { Util } from "#scripts/global/definitions/util";

// Texts for the bonuses of items. The tables use a different format for each kind of item.

/** Name of a property, as shown to players. */
export const getPropName = (prop: string) => GameDataConst.FightBaseProp[prop]?.name ?? prop;

/** Converts 0.0749 to "7.49%". */
export const formatPercent = (fraction: number) => `${Util.formatNumber(100 * fraction)}%`;

/** Damage factors that are shown as bonuses. Without a bonus, they are 1. */
const BONUS_FACTORS: readonly string[] = ["BaseAttackProp", "PartnerDmgProp", "SkillDmgProp"];

/**
 * Text for a property's value. The cooldown is stored as the fraction that remains, but shown as a reduction.
 */
export function formatPropValue(prop: string, value: number) {
  let shown = value;
  if (prop === "SkillCDProp") shown = 1 - value;
  else if (BONUS_FACTORS.includes(prop)) shown = Math.max(0, value - 1);
  return GameDataConst.FightBaseProp[prop]?.percent ? formatPercent(shown) : Util.formatNumber(shown);
}

/** Returns a text such as "ATK 7.49%". */
export const formatGearBonus = ({ prop = "", add }: OwnBonus) =>
  formatPropertyValue(getPropName(prop), formatPercent(add));

/** Returns a text such as "ATK+230.00%". */
export const formatPactBonus = ({ attr, value }: { attr: string; value: number }) =>
  `${getPropName(attr)}+${(100 * value).toFixed(2)}%`;

/** Converts "AttackProp:5%:3|HpProp:5%:3" to one line per bonus, such as "ATK+5%". */
export function formatLevelBonuses(bonuses: string) {
  const lines = bonuses.split("|").map((bonus) => {
    const [prop, value] = bonus.split(":");
    return `${getPropName(prop)}+${value}`;
  });
  return lines.join("\n");
}

/** Converts "AttackProp:0.1,HpProp:0.1" to "ATK +10%  HP +10%". */
export function formatCostumeBonuses(bonuses: string, separator = "  ") {
  const texts = bonuses.split(",").flatMap((bonus) => {
    const [prop, value] = bonus.split(":");
    const name = GameDataConst.FightBaseProp[prop]?.name;
    return name ? `${I18N.getCfgString(name)} +${Math.round(100 * Number(value))}%` : [];
  });
  return texts.join(separator);
}
