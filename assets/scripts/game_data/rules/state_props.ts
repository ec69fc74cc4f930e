/** Resistance to each state that stops a gloop. The last one applies to all of them. */
export const RESISTANCE_PROPS = [
  "AntiStunProp",
  "AntiFlyProp",
  "AntiFrozenProp",
  "AntiBlindingProp",
  "AntiSilenceProp",
  "AntiAllStateTypeProp",
] as const;

/** Properties that shorten these states on the gloop itself. The last one applies to all of them. */
export const DURATION_PROPS = [
  "StunDurantionProp",
  "FlyDurationProp",
  "FrozenDurationProp",
  "BlindingDurationProp",
  "SilenceDurationProp",
  "AllStateTypeDurationProp",
] as const;
