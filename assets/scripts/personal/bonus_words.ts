import { GameDataConst } from "#scripts/game_data/gamedata_const";

/** "AttackProp:5%:3|HpProp:5%:3" in words, a line for each: "ATK+5%". */
export function bonusWords(bonuses: string) {
  const lines = bonuses.split("|").map((bonus) => {
    const [prop, value] = bonus.split(":");
    return `${GameDataConst.FightBaseProp[prop]?.name ?? prop}+${value}`;
  });
  return lines.join("\n");
}
