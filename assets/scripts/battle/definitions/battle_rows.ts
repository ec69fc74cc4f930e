import type { NumberParam } from "#scripts/battle/skill_script/param_action";
import type { SkillAction } from "#scripts/battle/skill_script/skill_action";
import type { SkillCondition } from "#scripts/battle/skill_script/skill_condition";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { EProfession } from "./fight_enum";
import type { PARSED_SKILL_COLUMNS, PARSED_STATE_COLUMNS, PARSED_UNIT_COLUMNS } from "./fight_tables";
import type {
  EAreaType,
  ECastType,
  ECastUnitType,
  EDamageType,
  ESkillStateType,
  ETargetType,
} from "./skill_enum";

/*
 * Rows of the battle's tables, converted for fights. Times are in milliseconds. Values parsed from text
 * columns begin with "_", and some of these columns are empty.
 */

export interface SkillDataConfig
  extends Omit<TableRow<"SkillDataConfigData">, keyof typeof PARSED_SKILL_COLUMNS> {
  /** Group × 1000 + level. */
  ID: number;
  _target_type: ETargetType;
  _cast_type: ECastType;
  _cast_unit_type: ECastUnitType;
  /** Bits of `EUnitType`: the types of units that the skill can hit. */
  _damage_mode: number;
  _damage_type: EDamageType;
  /** Above 0: targets enemies, otherwise friends. Above 1: its hits also raise damage events. */
  Aggression: number;
  /** 0: no cooldown. */
  CoolDown: number;
  /** Distance per second; 0 or less: the travel time is `RangMinTime`. */
  RangeSpeed: number;
  _area_type: EAreaType;
  /** Only used without `_param_damage`, which has a number for each stage of an attack. */
  Damage: number;
  _param_damage: NumberParam[];
  _attacker_conditions: SkillCondition[];
  _target_conditions: SkillCondition[];
  _attack_actions: SkillAction[];
  _target_actions: SkillAction[];
  _attack_end_actions: SkillAction[];
  _close_actions: SkillAction[];
  _addon_actions: SkillAction[];
  _skin_ids: string[];
  /** "near" for melee. */
  AttackKind: string;
  /** Not 0: damage grows with the attack of the player's equipped pets. */
  PetSumDamage: number;
}

export interface StateDataConfig
  extends Omit<TableRow<"StateDataConfigData">, keyof typeof PARSED_STATE_COLUMNS | "ShowParam"> {
  /** 0 or less: the state lasts until it is removed. */
  DurationTime: number;
  /** 0: the first round runs as soon as the state is added. */
  RoundImmediately: number;
  _state_type: ESkillStateType;
  /** Bits 1 << `EStateImmuneType`. */
  _immune_flags: number;
  /** Bits 1 << `EControlFlag`. */
  _control_flags: number;
  /** Maximum number of stacks. 0: the state is never added. */
  OverLapMax: number;
  /** 0: the state can't be added to dead units. */
  DeadFlag: number;
  /** 0: the state is removed when its unit dies. */
  DeadNoClear: number;
  /** Dispel type that removes the state. */
  RemoveStateTypes: number;
  ShowParam?: unknown;
  _effects: SkillAction[];
  _round_actions: SkillAction[];
}

export interface UnitDataConfig
  extends Omit<TableRow<"UnitDataConfigData">, keyof typeof PARSED_UNIT_COLUMNS> {
  /** Bits of `EUnitType`. */
  _unit_type: number;
  _profession: EProfession;
  /** Sight range, in field units. */
  AiRaduis: number;
  _skills: number[];
}

export interface NPCAttributeConfig extends TableRow<"NpcAttributeData"> {
  /** Small, elite, boss or building: see `MonsterType` in `AppConst`. */
  NPCType: number;
}

export interface FieldStateConfig extends TableRow<"FieldStateConfigData"> {
  /** Kind of fight, such as `MainFieldType` in `AppConst`. */
  Type: number;
  /**
   * On the main line, the chapter; `LowLevel` is the level in it. Elsewhere, despite the names, the lowest
   * level or score that the stage is for; `LowLevel` is the highest.
   */
  HighLevel: number;
  /** Time limit in milliseconds; 0 or less: none. The opposite side wins when the time runs out. */
  LastTime: number;
  /** ID of the boss stage to which this stage leads; -1 if it is a boss stage itself, 0 if there is none. */
  BossFieldID: number;
  _unit_ids: number[];
  _unit_poses: number[];
  /**
   * -1: after a victory in the previous stage, the player's gloops enter this one with their current health
   * and cooldowns. Otherwise, they are restored.
   */
  Refresh: number;
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    FieldStateConfig: FieldStateConfig;
  }
}
