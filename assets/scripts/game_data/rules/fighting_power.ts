import type { GamePlayer } from "#scripts/entity/game_player";
import { playerProp } from "#scripts/entity/player_props";
import { AppConst } from "#scripts/protocol/app_const";
import { DURATIONS, RESISTANCES } from "./state_props";

/** Each sum multiplies the power. It is 1 until something raises its properties, some of which begin at 1. */
const FACTORS: [offset: number, ...names: string[]][] = [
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
  [1, ...RESISTANCES],
  [1, ...DURATIONS],
];

/** Whatever changes the power. */
export const POWER_PROPS = [
  "HpProp",
  "AttackProp",
  "AttackSpeedProp",
  "CritProp",
  "AntiCritProp",
  "CritDmgProp",
  "SkillCDProp",
  ...FACTORS.flatMap(([, ...names]) => names),
];

/** The number that players compare themselves by. Not rounded. */
export function fightingPower(player: GamePlayer) {
  const value = (name: string) => playerProp(player, name)?.Value ?? 0;
  const crit = (value("CritProp") + value("AntiCritProp")) * value("CritDmgProp") + 1 - value("CritProp");
  // An unset cool-down counts as one that nothing shortens.
  const pace = 0.5 + 0.5 / (value("SkillCDProp") || 1);
  let power = value("AttackProp") * value("AttackSpeedProp") * crit * pace;
  for (const [offset, ...names] of FACTORS) {
    power *= names.reduce((sum, name) => sum + value(name), offset);
  }
  // Somebody fights in any case.
  const gloops = player.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.keys().length || 1;
  return (power + value("HpProp")) * gloops;
}

/**
 * From which share of the new power on a rise is a great one; 0 where none is. `steps` are pairs of a power and
 * the share that counts above it: "1000,0.4|1000000000,0.3".
 */
export function greatRise(steps: string, power: number) {
  let share = 0;
  for (const [, above, next] of steps.matchAll(/([^|,]+),([^|]+)/g)) {
    if (power <= Number(above)) break;
    share = Number(next);
  }
  return share;
}
