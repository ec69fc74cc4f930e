import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataConst } from "#scripts/game_data/gamedata_const";

/** "AttackProp:0.1,HpProp:0.1" in words: "ATK +10%  HP +10%". */
export function bonusText(bonuses: string, separator = "  ") {
  const texts = bonuses.split(",").flatMap((bonus) => {
    const [prop, value] = bonus.split(":");
    const name = GameDataConst.FightBaseProp[prop]?.name;
    return name ? `${I18N.getCfgString(name)} +${Math.round(100 * Number(value))}%` : [];
  });
  return texts.join(separator);
}
