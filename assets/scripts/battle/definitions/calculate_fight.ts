import type { GamePlayer } from "#scripts/entity/game_player";

/** Returns the player's fighting power, as written into the record of a fight. */
export function calculateFight(player: GamePlayer): number {
  const getValue = (name: keyof GamePlayer & `${string}Prop`) =>
    (player[name] as { Value?: number } | undefined)?.Value || 0;
  const crit = getValue("CritProp");
  const hits =
    getValue("AttackProp") *
    getValue("AttackSpeedProp") *
    (crit * getValue("CritDmgProp") + 1 - crit) *
    (1 + getValue("DoubleShotsProp") + getValue("TripleShotsProp"));
  const getBonus = (name: Parameters<typeof getValue>[0]) => Math.max(getValue(name) - 1, 0);
  const addons =
    1 +
    getBonus("BossDmgProp") +
    getValue("PartnerAtkSpeedProp") +
    getBonus("PartnerDmgProp") +
    getBonus("SkillDmgProp") +
    getBonus("BaseAttackProp");
  return hits * addons * (0.5 + 0.5 / (getValue("SkillCDProp") || 1)) + getValue("HpProp");
}
