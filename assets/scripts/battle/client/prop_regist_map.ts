import { DURATION_PROPS, RESISTANCE_PROPS } from "#scripts/game_data/rules/state_props";

const PARTNER_PROPS = [
  "AttackRangeProp",
  "FireDmgProp",
  "IceDmgProp",
  "PoisonDmgProp",
  "BloodDmgProp",
  "LightDmgProp",
  "ShadowDmgProp",
  "NormalDmgProp",
  "PartnerNormalDmgProp",
] as const;

const SINGLE_PROPS = [
  "CritExtProp",
  "IncreasedDmgProp",
  "DecreasedDmgProp",
  "BackDmgProp",
  "LuckyCritProp",
  "AntiCritProp",
  "HitRateProp",
  "AbsorbHpProp",
  "IncreasedDmgPVPProp",
  "DecreasedDmgPVPProp",
  "IncreasedDmgPVEProp",
  "DecreasedDmgPVEProp",
  "ParryProp",
  "FinalIncreasedDmgProp",
  "FinalDecreasedDmgProp",
  "AccuracyProp",
  "TakeNormalAttackDmgProp",
  "AdvancedBaseAttackProp",
  "BagSkillDmgProp",
  "DmgHandlerProp",
  "GloopSkillDmgInProp",
  "GloopSkillDmgDeProp",
  "AntiAbsorbHpProp",
  "AntiBackDmgProp",
  "AntiLuckyCritProp",
  ...RESISTANCE_PROPS,
  ...DURATION_PROPS,
  "RecoverAddonProp",
] as const;

export type RegisteredProp = (typeof PARTNER_PROPS)[number] | (typeof SINGLE_PROPS)[number];

/**
 * Rarer properties that a gloop takes from its player, and whether a change during a fight also applies to
 * its pets.
 */
export const propRegistMap = Object.fromEntries([
  ...PARTNER_PROPS.map((name) => [name, true]),
  ...SINGLE_PROPS.map((name) => [name, false]),
]) as Record<RegisteredProp, boolean>;
