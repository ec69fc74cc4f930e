/** Against each state that stops a gloop, and the last one against all of them. */
export const RESISTANCES = [
  "AntiStunProp",
  "AntiFlyProp",
  "AntiFrozenProp",
  "AntiBlindingProp",
  "AntiSilenceProp",
  "AntiAllStateTypeProp",
] as const;

/** How long such states last that a gloop brings upon others. */
export const DURATIONS = [
  "StunDurantionProp",
  "FlyDurationProp",
  "FrozenDurationProp",
  "BlindingDurationProp",
  "SilenceDurationProp",
  "AllStateTypeDurationProp",
] as const;
