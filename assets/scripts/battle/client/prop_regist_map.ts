import { DURATIONS, RESISTANCES } from "#scripts/game_data/rules/state_props";

const FOR_PARTNERS = [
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

const ALONE = [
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
  ...RESISTANCES,
  ...DURATIONS,
  "RecoverAddonProp",
] as const;

export type RegisteredProp = (typeof FOR_PARTNERS)[number] | (typeof ALONE)[number];

/**
 * Rarer props that a gloop takes from its player. True: a change during a fight also applies to its partners.
 */
export const propRegistMap = Object.fromEntries([
  ...FOR_PARTNERS.map((name) => [name, true]),
  ...ALONE.map((name) => [name, false]),
]) as Record<RegisteredProp, boolean>;
