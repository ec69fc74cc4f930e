import type { NumberParam } from "#scripts/battle/skill_script/param_action";
import type { SkillAction } from "#scripts/battle/skill_script/skill_action";
import type { SkillCondition } from "#scripts/battle/skill_script/skill_condition";
import type { EProfession } from "./fight_enum";
import type {
  EAreaType,
  ECastType,
  ECastUnitType,
  EDamageType,
  ESkillStateType,
  ETargetType,
} from "./skill_enum";

/*
 * The rows of the battle's tables as a fight finds them: times in milliseconds, names turned into numbers,
 * scripts parsed. Members that begin with "_" are made from the table's text while it loads.
 */

export interface SkillDataConfig {
  /** Group × 1000 + level. */
  ID: number;
  GroupID: number;
  SkillName: string;
  _target_type: ETargetType;
  _cast_type: ECastType;
  _cast_unit_type: ECastUnitType;
  /** Bits of `EUnitType`: whom it can hit. */
  _damage_mode: number;
  _damage_type: EDamageType;
  /** Above 0 against enemies, otherwise for friends; above 1 its hits also set off marks. */
  Aggression: number;
  BeginCD: number;
  /** 0: needs no rest. */
  CoolDown: number;
  MinCD: number;
  PrepareTime: number;
  DamageTime: number;
  /** Distance a second; 0 or less takes no time. */
  RangeSpeed: number;
  RangMinTime: number;
  AttackInterVal: number;
  FireRange: number;
  _area_type: EAreaType;
  AreaParam: number;
  TargetMax: number;
  /** Counts only without `_param_damage`, which has a number for each stage of the attack. */
  Damage: number;
  _param_damage: NumberParam[];
  DamageTimes: number;
  _attacker_conditions: SkillCondition[];
  _target_conditions: SkillCondition[];
  _attack_actions: SkillAction[];
  _target_actions: SkillAction[];
  _attack_end_actions: SkillAction[];
  _close_actions: SkillAction[];
  _addon_actions: SkillAction[];
  SkinId: string;
  _skin_ids: string[];
  /** "near" for melee. */
  AttackKind: string;
  SkillInfo: string;
  DisposableAnimation: string;
  /** Not 0: grows with the attack of the player's partners. */
  PetSumDamage: number;
}

export interface StateDataConfig {
  ID: number;
  GroupID: number;
  /** 0 or less: until it is removed. */
  DurationTime: number;
  RoundTime: number;
  /** 0: the first round comes with the state itself. */
  RoundImmediately: number;
  _state_type: ESkillStateType;
  /** Bits 1 << `EStateImmuneType`. */
  _immune_flags: number;
  /** Bits 1 << `EControlFlag`. */
  _control_flags: number;
  /** 0: the state is never taken. */
  OverLapMax: number;
  /** 0: not for the dead. */
  DeadFlag: number;
  /** 0: goes when its unit dies. */
  DeadNoClear: number;
  /** By which it can be dispelled. */
  RemoveStateTypes: number;
  ShowParam?: unknown;
  _effects: SkillAction[];
  _round_actions: SkillAction[];
  SkinId: string;
}

export interface UnitDataConfig {
  ID: number;
  /** Bits of `EUnitType`. */
  _unit_type: number;
  _profession: EProfession;
  FindEnemy: number;
  TargetMode: number;
  /** How far it sees. */
  AiRaduis: number;
  _skills: number[];
  SkinID: number;
  AttackSkinId: string;
  HideBlood: number;
  HpBarType: number;
}

export interface NPCAttributeConfig {
  ID: number;
  Attack: number;
  Hp: number;
  Speed: number;
  /** A `MonsterType`. */
  NPCType: number;
  NPCPose: string;
}

export interface FieldStateConfig {
  ID: number;
  /** The kind of fight. */
  Type: number;
  Difficulty: number;
  /** The stage is for levels from HighLevel to LowLevel, whatever the names say. */
  HighLevel: number;
  LowLevel: number;
  Stage: number;
  Title: string;
  Map: string;
  FightSize: number;
  /** Above 0: the fight is lost when it is over. */
  LastTime: number;
  BornPos: number;
  AutoMove: number;
  /** -1: this is a boss stage itself. */
  BossFieldID: number;
  ZoneSkills: number[];
  _unit_ids: number[];
  _unit_poses: number[];
  PosesY: string;
  ATKPower: number;
  HPPower: number;
  /** -1: the heroes carry on as they are. */
  Refresh: number;
  Recycle: number;
  ParentID: number;
  NextID: number;
  IncomeId: number;
  Reward: number;
  CoinIncome: number;
  DropId: number;
  Minute: number;
}
