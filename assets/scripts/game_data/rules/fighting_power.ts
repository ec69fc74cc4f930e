import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { AppConst } from "#scripts/protocol/app_const";
import { DURATION_PROPS, RESISTANCE_PROPS } from "./state_props";

/**
 * Groups of properties. The power is multiplied by the sum of each group. The offset makes the sum 1 until a
 * property is raised, because some properties start at 1.
 */
const FACTOR_PROPS: [offset: number, ...names: string[]][] = [
  [1, "DoubleShotsProp", "TripleShotsProp"],
  [1, "MissProp", "HitRateProp"],
  [1, "ParryProp", "AccuracyProp"],
  [1, "LuckyCritProp", "AntiLuckyCritProp"],
  [1, "AbsorbHpProp", "AntiAbsorbHpProp"],
  [1, "FinalIncreasedDmgProp", "FinalDecreasedDmgProp"],
  [1, "IncreasedDmgPVPProp", "DecreasedDmgPVPProp"],
  [
    -4,
    "BossDmgProp",
    "PartnerAtkSpeedProp",
    "PartnerDmgProp",
    "SkillDmgProp",
    "BaseAttackProp",
    "NormalDmgProp",
  ],
  [
    -2,
    "AdvancedBaseAttackProp",
    "BagSkillDmgProp",
    "PartnerNormalDmgProp",
    "GloopSkillCDProp",
    "GloopSkillDmgInProp",
    "GloopSkillDmgDeProp",
  ],
  [1, ...RESISTANCE_PROPS],
  [1, ...DURATION_PROPS],
];

/** All properties that affect the power. */
export const POWER_PROPS = [
  "HpProp",
  "AttackProp",
  "AttackSpeedProp",
  "CritProp",
  "AntiCritProp",
  "CritDmgProp",
  "SkillCDProp",
  ...FACTOR_PROPS.flatMap(([, ...names]) => names),
];

/** Returns the fighting power, by which players compare themselves. Not rounded. */
export function getFightingPower(player: GamePlayer) {
  const getValue = (name: string) => getPlayerProp(player, name)?.Value ?? 0;
  const crit =
    (getValue("CritProp") + getValue("AntiCritProp")) * getValue("CritDmgProp") + 1 - getValue("CritProp");
  // Treat an unset cooldown as an unreduced one.
  const skillSpeed = 0.5 + 0.5 / (getValue("SkillCDProp") || 1);
  let power = getValue("AttackProp") * getValue("AttackSpeedProp") * crit * skillSpeed;
  for (const [offset, ...names] of FACTOR_PROPS) {
    power *= names.reduce((sum, name) => sum + getValue(name), offset);
  }
  // Count at least one gloop, because one always fights.
  const gloopCount = player.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.keys().length || 1;
  return (power + getValue("HpProp")) * gloopCount;
}

/**
 * Returns the minimum relative increase that counts as a great rise at this power; 0 if none does. `steps`
 * are pairs of a power and the increase that applies above it: "1000,0.4|1000000000,0.3".
 */
export function getMinGreatRise(steps: string, power: number) {
  let share = 0;
  for (const [, minPower, nextShare] of steps.matchAll(/([^|,]+),([^|]+)/g)) {
    if (power <= Number(minPower)) break;
    share = Number(nextShare);
  }
  return share;
}
