/*
 * Enums of the battle. Tables and skill scripts use the member names, fight records the numbers. Both are
 * part of a format and must not change, misspellings included.
 */

/** Returns the member with this name; undefined if there is none. */
export function getEnumValue<E extends object>(members: E, name: string): E[keyof E] | undefined {
  const value = Object.hasOwn(members, name) ? members[name as keyof E] : undefined;
  // Ignore numbers used as names, because enums also map their numbers back to names.
  return typeof value === "number" ? value : undefined;
}

/** What a skill aims at. */
export enum ETargetType {
  ETargetType_Unit = 0,
  ETargetType_Self = 1,
  ETargetType_Targets = 2,
  ETargetType_Point = 3,
}

/** How a skill is cast. Normal, Append and Active skills count as active. */
export enum ECastType {
  ECastType_Normal = 0,
  ECastType_Trigger = 1,
  ECastType_Passive = 2,
  ECastType_Start = 3,
  ECastType_Append = 4,
  ECastType_Active = 5,
}

/**
 * Which figure the view shows as the caster: the unit itself, or a creature that it summons for the skill.
 */
export enum ECastUnitType {
  ECastUnitType_Self = 0,
  ECastUnitType_Call = 1,
}

/** Shape of a skill's area. Only line areas are searched for targets. */
export enum EAreaType {
  EAreaType_None = 0,
  EAreaType_Round = 1,
  EAreaType_Line = 2,
  EAreaType_Fan = 3,
}

export enum EDamageType {
  EDamageType_Any = 0,
  EDamageType_Build = 1,
  EDamageType_Physical = 2,
  EDamageType_Magic = 3,
  EDamageType_Heal = 4,
  EDamageType_Silence = 5,
  EDamageType_Field = 6,
  DEDamageType_MAX = 7,
}

/** Unit that an action or condition refers to, relative to the unit that it runs for. */
export enum EUnitContext {
  EUnitContext_Self = 0,
  EUnitContext_Other = 1,
  EUnitContext_Friend = 2,
  EUnitContext_Owner = 3,
  EUnitContext_SelfPlayer = 4,
  EUnitContext_OtherPlayer = 5,
}

/** Types of units, as bits. Each skill has a mask of the types that it can hit. */
export enum EUnitType {
  EUnitType_Ground = 1,
  EUnitType_Air = 2,
  EUnitType_Building = 4,
  EUnitType_All = 255,
}

export enum EContextType {
  EContextType_Skill = 0,
  EContextType_State = 1,
}

/** Progress of an attack. */
export enum UnitAttackState {
  ATTACKSTATE_NONE = 0,
  ATTACKSTATE_INIT = 1,
  ATTACKSTATE_PREPARE = 2,
  ATTACKSTATE_ATTACKMOVE = 3,
  ATTACKSTATE_DOATTACK = 4,
  ATTACKSTATE_ATTACKEND = 5,
  ATTACKSTATE_GOBACK = 6,
  ATTACKSTATE_WAITEND = 7,
  ATTACKSTATE_END = 8,
  ATTACKSTATE_DESTROY = 9,
}

/** Why an attack did not start. */
export enum EAttackFailed {
  EAttackFailed_None = 0,
  EAttackFailed_Dead = 1,
  EAttackFailed_DummyState = 2,
  EAttackFailed_NoAttack = 3,
  EAttackFailed_NoSkill = 4,
  EAttackFailed_Distance = 5,
  EAttackFailed_TargetFailed = 6,
  EAttackFailed_Cooldown = 7,
  EAttackFailed_AttackerFailed = 8,
  EAttackFailed_NoRevive = 9,
  EAttackFailed_StateMiss = 10,
  EAttackFailed_StateNotDeBuff = 11,
  EAttackFailed_TargetDead = 12,
}

/** Skill slots of a unit; MAX is their number. */
export enum ESkill {
  ESkill_Default = 0,
  ESkill_1 = 1,
  ESkill_2 = 2,
  ESkill_3 = 3,
  ESkill_4 = 4,
  ESkill_5 = 5,
  ESkill_6 = 6,
  ESkill_7 = 7,
  ESkill_8 = 8,
  ESkill_9 = 9,
  ESkill_10 = 10,
  ESkill_11 = 11,
  ESkill_12 = 12,
  ESkill_MAX = 64,
}

/** Result of a hit. */
export enum ESkillResult {
  ESkillResult_NORMAL = 0,
  ESkillResult_MISSING = 1,
  ESkillResult_CRITICAL = 2,
  ESkillResult_IMMUNE = 3,
  ESkillResult_BLOCK = 4,
  ESkillResult_BACK = 5,
  ESkillResult_TARGET_DMG = 6,
  ESkillResult_BLEED = 7,
  ESkillResult_LUCKY_CRIT = 8,
  ESkillResult_AUTOTOMY = 9,
}

/** Events of a whole field. */
export enum EFightEvent {
  EFightEvent_UnitKill = 0,
  EFightEvent_FightBegin = 1,
  EFightEvent_PrepareBegin = 2,
  EFightEvent_PrepareEnd = 3,
  EFightEvent_MarkKill = 4,
  EFightEvent_UseSkill = 5,
  EFightEvent_FightWin = 6,
  EFightEvent_CallPet = 7,
  EFightEvent_MedicineRevive = 8,
  EFightEvent_Damage = 9,
  EFightEvent_BeDamaged = 10,
  EFightEvent_Cure = 11,
  EFightEvent_Seal = 12,
  EFightEvent_AngrySkill = 13,
  EFightEvent_PetReviveHero = 14,
  EFightEvent_FightClose = 15,
}

export enum EDamageHandler {
  EDamageHandler_ToHP = 0,
  EDamageHandler_Immune = 1,
}

/** What a state forbids or grants. Masks hold 1 << flag. */
export enum EControlFlag {
  EControlFlag_None = 0,
  EControlFlag_NotMove = 1,
  EControlFlag_NotAttack = 2,
  EControlFlag_NotSkillAttack = 3,
  EControlFlag_NotGloopAndBagSkillAttack = 4,
  EControlFlag_NotFightUnit = 5,
  EControlFlag_NotDamage = 6,
  EControlFlag_NotBuff = 7,
  EControlFlag_NotDeBuff = 8,
  EControlFlag_NotHeal = 9,
  EControlFlag_Challenge = 10,
  EControlFlag_NotPDamage = 11,
  EControlFlag_NotMDamage = 12,
  EControlFlag_Shift = 13,
  EControlFlag_UnDead = 14,
  EControlFlag_KeepAttack = 15,
  EControlFlag_MAX = 16,
}

/** Immunities that a state grants. Masks hold 1 << type. */
export enum EStateImmuneType {
  EStateImmuneType_None = 0,
  EStateImmuneType_1_Buff = 1,
  EStateImmuneType_2_Increase = 2,
  EStateImmuneType_damageBack = 3,
  EStateImmuneType_insight = 4,
  EStateImmuneType_splash = 5,
  EStateImmuneType_noDamaged = 6,
  EStateImmuneType_noPhyDamaged = 7,
  EStateImmuneType_noMagDamaged = 8,
  EStateImmuneType_shield = 9,
  EStateImmuneType_2_Hot = 10,
  EStateImmuneType_heal = 11,
  EStateImmuneType_1_DeBuff = 12,
  EStateImmuneType_2_Decrease = 13,
  EStateImmuneType_frozen = 14,
  EStateImmuneType_sleep = 15,
  EStateImmuneType_stun = 16,
  EStateImmuneType_silence = 17,
  EStateImmuneType_noAttack = 18,
  EStateImmuneType_2_Dot = 19,
  EStateImmuneType_bleed = 20,
  EStateImmuneType_burning = 21,
  EStateImmuneType_corrosion = 22,
  EStateImmuneType_poison = 23,
  EStateImmuneType_fly = 24,
  EStateImmuneType_back = 25,
  EStateImmuneType_blinding = 26,
  EStateImmuneType_MAX = 27,
}

/** Types of states, as bits. Every state that isn't a buff counts as a debuff. */
export enum ESkillStateType {
  ESkillStateType_DeBuff = 1,
  ESkillStateType_Abnormal = 2,
  ESkillStateType_Magic = 4,
  ESkillStateType_Stun = 8,
  ESkillStateType_Frozen = 16,
  ESkillStateType_Burning = 32,
  ESkillStateType_Buff = 64,
  ESkillStateType_Dot = 128,
  ESkillStateType_Display = 256,
  ESkillStateType_Control = 512,
  ESkillStateType_Fly = 1024,
  ESkillStateType_Back = 2048,
  ESkillStateType_Silence = 4096,
  ESkillStateType_Blinding = 8192,
  ESkillStateType_Bleed = 16384,
  ESkillStateType_All = 2147483647,
}

/** Values that skills can change, for one skill group or for all skills of a unit. */
export enum SkillEffectName {
  DamageTimes = 0,
  AreaParam = 1,
  ParamDamage = 2,
  AttackInterVal = 3,
  CoolDown = 4,
  MissProp = 5,
  IncreasedDmgProp = 6,
  DecreasedDmgProp = 7,
  AttackValue = 8,
  BackDmgProp = 9,
  AbsorbHpProp = 10,
  HitRateProp = 11,
  LuckyCritProp = 12,
  CritExtProp = 13,
  HpProp = 14,
  SkillAddon = 15,
  MultiShotsProp = 16,
  AntiCritProp = 17,
  GloopSkillCDProp = 18,
  LuckyCritDmgProp = 19,
  RecoverProp = 20,
  ParryProp = 21,
  CritProp = 22,
  TakeNormalAttackDmgProp = 23,
  DmgHandlerProp = 24,
  GloopSkillDmgDeProp = 25,
  RecoverAddonProp = 26,
  AntiStunProp = 27,
}

/**
 * Events in a fight. Skills react to the types from `Attack` to `UnCrited` immediately, during the hit, and
 * to the types before them when the field delivers its events.
 */
export enum EEventType {
  EEventType_Timer = 0,
  EEventType_Custom = 1,
  EEventType_Update = 2,
  EEventType_ShiftEnd = 3,
  EEventType_Round = 4,
  EEventType_RoundEnd = 5,
  EEventType_RoundPrePareBegin = 6,
  EEventType_RoundPrePareEnd = 7,
  EEventType_FieldDead = 8,
  EEventType_DHExit = 9,
  EEventType_UnitRound = 10,
  EEventType_Critical = 11,
  EEventType_UnitDead = 12,
  EEventType_AttackEnd = 13,
  EEventType_AttackedEnd = 14,
  EEventType_UnitRoundEnd = 15,
  EEventType_TrySkillAttack = 16,
  EEventType_TryDefaultAttack = 17,
  EEventType_TryAppendAttack = 18,
  EEventType_AddState = 19,
  EEventType_AddState2 = 20,
  EEventType_AddState3 = 21,
  EEventType_RemoveState = 22,
  EEventType_RemoveState2 = 23,
  EEventType_StateEvent = 24,
  EEventType_StateClose = 25,
  EEventType_UnitHP = 26,
  EEventType_UnitHPPer = 27,
  EEventType_UnDead = 28,
  EEventType_DamagedEnd = 29,
  EEventType_RemoveDmgHandler = 30,
  EEventType_RemoveDmgHandler2 = 31,
  EEventType_RemoveDmgHandler3 = 32,
  EEventType_SubstituteGotoBattle = 33,
  EEventType_EnterSlot = 34,
  EEventType_LeaveSlot = 35,
  EEventType_Protect = 36,
  EEventType_ProtectEnd = 37,
  EEventType_Revive = 38,
  EEventType_Revived = 39,
  EEventType_EnterFight = 40,
  EEventType_WaitEnd = 41,
  EEventType_ParnterChange = 42,
  EEventType_Attack = 43,
  EEventType_PreDamage = 44,
  EEventType_Attacked = 45,
  EEventType_Lucky = 46,
  EEventType_Luckyed = 47,
  EEventType_Damage = 48,
  EEventType_Damaged = 49,
  EEventType_Miss = 50,
  EEventType_Missed = 51,
  EEventType_Back = 52,
  EEventType_Backed = 53,
  EEventType_AbsorbHp = 54,
  EEventType_AbsorbHped = 55,
  EEventType_UnCrit = 56,
  EEventType_UnCrited = 57,
  EEventType_UseSkill = 58,
  EEventType_CloseAttack = 59,
  EEventType_Block = 60,
  EEventType_Blocked = 61,
  EEventType_Hit = 62,
  EEventType_Hited = 63,
  EEventType_Max = 64,
}
