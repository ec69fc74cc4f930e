import type { FightPropName } from "./fight_enum";
import { ESkillStateType, EStateImmuneType } from "./skill_enum";

/** Position of the finish, in field units. Each stage of the championship's race has one. */
export const FINISH_POSITION = 10;

/** Milliseconds per step of a fight's clock. */
export const TICK_MS = 100;

/** Value of `_is_move` while a unit walks. */
export const WALKING = 100;

/** Skill that gives a gloop a shield, once per fight. */
export const SHIELD_SKILL_ID = 913997001;

/** Distance of each pet from its owner by slot, in field units. Positive: ahead of the owner. */
export const PARTNER_OFFSETS = [-0.8, -1.3, 0.5, -1.8, -0.5];

const BOSS_STAGE_VALUE = -1;

/**
 * Whether the stage is a boss stage, such as the last one of a level in the main line. In the level's other
 * stages, `BossFieldID` is the ID of the boss stage.
 */
export const isBossStage = (stage: { BossFieldID?: number } | undefined) =>
  stage?.BossFieldID === BOSS_STAGE_VALUE;

type ByStateType<Value> = Readonly<Partial<Record<ESkillStateType, Value>>>;

/** Property that gives resistance to each type of state. */
export const StateTypeToAntiProp: ByStateType<FightPropName> = {
  [ESkillStateType.ESkillStateType_Stun]: "AntiStunProp",
  [ESkillStateType.ESkillStateType_Frozen]: "AntiFrozenProp",
  [ESkillStateType.ESkillStateType_Fly]: "AntiFlyProp",
  [ESkillStateType.ESkillStateType_Silence]: "AntiSilenceProp",
  [ESkillStateType.ESkillStateType_Blinding]: "AntiBlindingProp",
};

/** Property that shortens each type of state. */
export const StateTypeToDurationProp: ByStateType<FightPropName> = {
  [ESkillStateType.ESkillStateType_Stun]: "StunDurantionProp",
  [ESkillStateType.ESkillStateType_Frozen]: "FrozenDurationProp",
  [ESkillStateType.ESkillStateType_Fly]: "FlyDurationProp",
  [ESkillStateType.ESkillStateType_Silence]: "SilenceDurationProp",
  [ESkillStateType.ESkillStateType_Blinding]: "BlindingDurationProp",
};

/** Immunity that prevents each type of state. */
export const StateTypeToImmuneType: ByStateType<EStateImmuneType> = {
  [ESkillStateType.ESkillStateType_DeBuff]: EStateImmuneType.EStateImmuneType_1_DeBuff,
  [ESkillStateType.ESkillStateType_Stun]: EStateImmuneType.EStateImmuneType_stun,
  [ESkillStateType.ESkillStateType_Frozen]: EStateImmuneType.EStateImmuneType_frozen,
  [ESkillStateType.ESkillStateType_Burning]: EStateImmuneType.EStateImmuneType_burning,
  [ESkillStateType.ESkillStateType_Buff]: EStateImmuneType.EStateImmuneType_1_Buff,
  [ESkillStateType.ESkillStateType_Fly]: EStateImmuneType.EStateImmuneType_fly,
  [ESkillStateType.ESkillStateType_Back]: EStateImmuneType.EStateImmuneType_back,
  [ESkillStateType.ESkillStateType_Silence]: EStateImmuneType.EStateImmuneType_silence,
  [ESkillStateType.ESkillStateType_Blinding]: EStateImmuneType.EStateImmuneType_blinding,
  [ESkillStateType.ESkillStateType_Bleed]: EStateImmuneType.EStateImmuneType_bleed,
};
