import type { GamePlayer } from "#scripts/entity/game_player";

/** Returns the player's fighting power, as written into the record of a fight. */
export function calculateFight(player: GamePlayer): number {
  const value = (name: keyof GamePlayer & `${string}Prop`) =>
    (player[name] as { Value?: number } | undefined)?.Value || 0;
  const crit = value("CritProp");
  const hits =
    value("AttackProp") *
    value("AttackSpeedProp") *
    (crit * value("CritDmgProp") + 1 - crit) *
    (1 + value("DoubleShotsProp") + value("TripleShotsProp"));
  const above = (name: Parameters<typeof value>[0]) => Math.max(value(name) - 1, 0);
  const addons =
    1 +
    above("BossDmgProp") +
    value("PartnerAtkSpeedProp") +
    above("PartnerDmgProp") +
    above("SkillDmgProp") +
    above("BaseAttackProp");
  return hits * addons * (0.5 + 0.5 / (value("SkillCDProp") || 1)) + value("HpProp");
}
