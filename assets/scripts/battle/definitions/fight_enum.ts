export enum EFieldState {
  EFieldState_None = 0,
  EFieldState_Prepare = 1,
  EFieldState_Running = 2,
  /** The result is known, but units are still updated. */
  EFieldState_WaitClose = 3,
  /** The field accepts no more units. */
  EFieldState_Close = 4,
}

/**
 * A unit's role on its side. Only normal units count for victory and defeat. Actors are spectators, and don't
 * belong to the side's units at all.
 */
export enum EUnitResponsibility {
  EUnit_Normal = 1,
  EUnit_Assist = 2,
  EUnit_Act = 3,
}

/** The order matters: a unit at Dying or above counts as dying. */
export enum EDeathState {
  EUnit_Alive = 0,
  EUnit_WaitDead = 1,
  EUnit_Dying = 2,
  EUnit_Dead = 3,
}

export enum ECtrlState {
  ECtrlState_Idle = 0,
  ECtrlState_Move = 1,
  ECtrlState_Attack = 2,
}

export enum EProfession {
  EProfession_Hero = 0,
  EProfession_Parnter = 1,
}

/** Kinds of events in a replay. */
export enum EFightInfo {
  EFightInfo_Begin = 0,
  EFightInfo_AddUnit = 1,
  EFightInfo_AddState = 2,
  EFightInfo_PropChange = 3,
  EFightInfo_Damage = 4,
  EFightInfo_Damages = 5,
  EFightInfo_Result = 6,
  EFightInfo_UnitDead = 7,
  EFightInfo_AttackBegin = 8,
  EFightInfo_HPChange = 9,
  EFightInfo_AddHpValue = 10,
  EFightInfo_SkillCoolDown = 11,
  EFightInfo_ClearSkillCooldown = 12,
  EFightInfo_UnitMove = 13,
  EFightInfo_RefreshCD = 14,
  EFightInfo_AttakClose = 15,
  EFightInfo_StopMove = 16,
  EFightInfo_FightEnd = 17,
  EFightInfo_ChangeCD = 18,
  EFightInfo_ShowDmgHandler = 19,
  EFightInfo_DmgHandlerChange = 20,
  EFightInfo_ShowWords = 21,
  EFightInfo_BeatBack = 22,
  EFightInfo_RoleRun = 23,
}

// biome-ignore format: one line a topic
const FIGHT_PROPS = [
  "CritProp", "AntiCritProp", "CritDmgProp", "CritExtProp", "LuckyCritProp", "LuckyCritDmgProp",
  "AttackRangeProp",
  "FireDmgProp", "IceDmgProp", "PoisonDmgProp", "BloodDmgProp", "LightDmgProp", "ShadowDmgProp",
  "IncreasedDmgProp", "DecreasedDmgProp", "BackDmgProp", "MissProp", "HitRateProp", "AbsorbHpProp",
  "IncreasedDmgPVPProp", "DecreasedDmgPVPProp", "IncreasedDmgPVEProp", "DecreasedDmgPVEProp",
  "FinalIncreasedDmgProp", "FinalDecreasedDmgProp", "ParryProp", "AccuracyProp",
  "BaseAttack", "TakeNormalAttackDmgProp", "AttackValue", "HpProp", "RecoverProp", "SkillAddon",
  "DoubleShotsProp", "TripleShotsProp", "MultiShotsProp",
  "GloopSkillCDProp", "PartnerDmg", "NormalDmgProp", "BossDmgProp", "AdvancedBaseAttackProp",
  "BagSkillDmgProp", "PartnerNormalDmgProp", "DmgHandlerProp", "GloopSkillDmgInProp", "GloopSkillDmgDeProp",
  "AntiAbsorbHpProp", "AntiBackDmgProp", "AntiLuckyCritProp", "AntiStunProp", "AntiFlyProp",
  "AntiFrozenProp", "AntiBlindingProp", "AntiSilenceProp", "AntiAllStateTypeProp",
  "StunDurantionProp", "FlyDurationProp", "FrozenDurationProp", "BlindingDurationProp",
  "SilenceDurationProp", "AllStateTypeDurationProp",
  "RecoverAddonProp",
] as const;

/**
 * Name of a property that units fight with. Skills can change it if `SkillEffectName` has an effect with the
 * same name.
 */
export type FightPropName = (typeof FIGHT_PROPS)[number];

export const EFightProp = Object.fromEntries(FIGHT_PROPS.map((name) => [name, name])) as {
  readonly [Name in FightPropName]: Name;
};
