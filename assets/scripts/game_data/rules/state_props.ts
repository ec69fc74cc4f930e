/** Resistance to each state that stops a gloop. The last one applies to all of them. */
export const RESISTANCE_PROPS = [
  "AntiStunProp",
  "AntiFlyProp",
  "AntiFrozenProp",
  "AntiBlindingProp",
  "AntiSilenceProp",
  "AntiAllStateTypeProp",
] as const;

/**
 * Properties that shorten the states that stop a gloop, such as stun. The last one applies to all of them.
 */
export const DURATION_PROPS = [
  "StunDurantionProp",
  "FlyDurationProp",
  "FrozenDurationProp",
  "BlindingDurationProp",
  "SilenceDurationProp",
  "AllStateTypeDurationProp",
] as const;
