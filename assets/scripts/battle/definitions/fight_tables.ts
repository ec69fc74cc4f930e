/*
 * Turns rows of the skill, state and unit tables into the form that fights read. Enum names become
 * numbers, times are scaled by `TIME_ONE_SEC`, and script cells become lists of conditions and
 * actions. Each `parseConfig` converts one row and depends on the small cell parsers above the
 * classes. The registrations at the end run on import and put the tables behind `ConfigLoad`, so a
 * module that reads them needs this import even if it uses no name from here.
 */
import { parseActions, parseConditions, parseNumbers } from "#scripts/battle/skill_script/script_list";
import { hasTarget, isActive } from "#scripts/battle/unit/skill_checks";
import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { registerAccessor } from "#scripts/game_data/config_load";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import type { NPCAttributeConfig, SkillDataConfig, StateDataConfig, UnitDataConfig } from "./battle_rows";
import { FightConfigData } from "./fight_config_data";
import { EProfession } from "./fight_enum";
import { GloopHandBookData } from "./gloop_hand_book_data";
import {
  EAreaType,
  ECastType,
  ECastUnitType,
  EControlFlag,
  EDamageType,
  ESkillStateType,
  EStateImmuneType,
  ETargetType,
  EUnitType,
  getEnumValue,
} from "./skill_enum";

declare module "#scripts/game_data/config_load" {
  interface ConfigLoadEntries {
    SkillData: SkillDataConfigData;
    StateData: StateDataConfigData;
    UnitData: UnitDataConfigData;
    NpcAttributeData: NPCAttributeConfigData;
    GloopHandBookData: GloopHandBookData;
  }
}

type TableSkill = TableRow<"SkillDataConfigData">;
type TableState = TableRow<"StateDataConfigData">;
type TableUnit = TableRow<"UnitDataConfigData">;

/**
 * An empty cell must give an empty list, because `"".split(";")` would give one empty string. Only
 * the outer spaces are trimmed, so names in a list must have none around the separator.
 */
const splitCell = (cell: string, separator: string) => (cell?.trim() ? cell.trim().split(separator) : []);

/**
 * `EUnitType` members are bits already, so they are combined without a shift, unlike the flags
 * below: "EUnitType_Ground|EUnitType_Air" gives 1 | 2 = 3. Unknown names add nothing.
 */
const parseUnitTypes = (cell: string) =>
  splitCell(cell, "|").reduce((bits, name) => bits | (getEnumValue(EUnitType, name) ?? 0), 0);

/** Converts names of flags to a mask of `1 << flag`. Unknown names count as "None", bit 0. */
const parseFlags = (flags: object, cell: string) =>
  splitCell(cell, "|").reduce((bits, name) => bits | (1 << (getEnumValue(flags, name) ?? 0)), 0);

/**
 * The cast hides that an unknown name gives undefined, so cells must hold the exact member name.
 */
const getMember = <Members extends object>(members: Members, name: string) =>
  getEnumValue(members, name) as Members[keyof Members];

/** Text columns that are parsed while a row loads, then emptied so that no fight parses them again. */
export const PARSED_SKILL_COLUMNS = {
  DamageMode: "",
  ParamDamage: "",
  AttackerConditions: "",
  TargetCondition: "",
  AttackActions: "",
  TargetAction: "",
  AttackEndAction: "",
  CloseActions: "",
  AddOnDamage: "",
};
export const PARSED_STATE_COLUMNS = { ControlFlags: "", ImmuneType: "", Effects: "", RoundActions: "" };
export const PARSED_UNIT_COLUMNS = { Skills: "" };

/**
 * Returns undefined for an empty or malformed cell instead of throwing, so that one bad cell
 * doesn't stop the conversion of its row.
 */
function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export class SkillDataConfigData extends FightConfigData<SkillDataConfig, TableSkill> {
  readonly isActive = isActive;
  readonly hasTarget = hasTarget;

  protected override parseConfig(row: TableSkill): SkillDataConfig {
    // "7;8" gives the list ["7", "8"], and `SkinId` below keeps just the first, "7". The IDs stay
    // strings.
    const _skin_ids = splitCell(row.SkinId, ";");
    // The order of the spreads matters: the emptied columns must follow `row` to replace its text,
    // while the parsers still read the full text from `row` itself. A damage mode without any
    // known type would be a mask of 0, which matches no unit, so it becomes `EUnitType_All`.
    return {
      ...row,
      ...PARSED_SKILL_COLUMNS,
      BeginCD: row.BeginCD * TIME_ONE_SEC,
      CoolDown: row.CoolDown * TIME_ONE_SEC,
      MinCD: row.MinCD * TIME_ONE_SEC,
      PrepareTime: row.PrepareTime * TIME_ONE_SEC,
      DamageTime: row.DamageTime * TIME_ONE_SEC,
      AttackInterVal: row.AttackInterVal * TIME_ONE_SEC,
      RangMinTime: row.RangMinTime * TIME_ONE_SEC,
      _target_type: getMember(ETargetType, row.TargetType),
      _cast_unit_type: getMember(ECastUnitType, row.CastUnitType),
      _cast_type: getMember(ECastType, row.CastType),
      _area_type: getMember(EAreaType, row.AreaType || "EAreaType_None"),
      _damage_type: getMember(EDamageType, row.DamageType),
      _damage_mode: parseUnitTypes(row.DamageMode) || EUnitType.EUnitType_All,
      _param_damage: parseNumbers(row.ParamDamage || ""),
      _attacker_conditions: parseConditions(row.AttackerConditions || ""),
      _target_conditions: parseConditions(row.TargetCondition || ""),
      _attack_actions: parseActions(row.AttackActions || ""),
      _target_actions: parseActions(row.TargetAction || ""),
      _attack_end_actions: parseActions(row.AttackEndAction || ""),
      _close_actions: parseActions(row.CloseActions || ""),
      _addon_actions: parseActions(row.AddOnDamage || ""),
      _skin_ids,
      SkinId: _skin_ids[0] ?? "",
    };
  }

  isPassive({ _cast_type }: SkillDataConfig) {
    return _cast_type === ECastType.ECastType_Passive;
  }

  /**
   * Round and fan areas count too, although only line areas are searched for targets.
   */
  isArea({ _area_type }: SkillDataConfig) {
    return _area_type !== EAreaType.EAreaType_None;
  }

  /** Always true: skills require nothing beyond their conditions. */
  getSkillParam(_skill: SkillDataConfig, _name?: unknown, _value?: unknown) {
    return true;
  }
}

/** All states that units can have: buffs, debuffs, and controls such as stuns. */
export class StateDataConfigData extends FightConfigData<StateDataConfig, TableState> {
  protected override parseConfig(row: TableState): StateDataConfig {
    // Control flags and immunities are masks of shifted bits:
    // "EControlFlag_NotMove|EControlFlag_NotAttack" gives 1 << 1 | 1 << 2 = 6. `StateType` is
    // looked up as one name, not as a list. `ShowParam` keeps its column name but holds the parsed
    // JSON.
    return {
      ...row,
      ...PARSED_STATE_COLUMNS,
      DurationTime: row.DurationTime * TIME_ONE_SEC,
      RoundTime: row.RoundTime * TIME_ONE_SEC,
      _state_type: getMember(ESkillStateType, row.StateType),
      _control_flags: parseFlags(EControlFlag, row.ControlFlags),
      _immune_flags: parseFlags(EStateImmuneType, row.ImmuneType),
      ShowParam: parseJson(row.ShowParam),
      _effects: parseActions(row.Effects || ""),
      _round_actions: parseActions(row.RoundActions || ""),
    };
  }

  /**
   * Tests one bit of the type: 64 & 64 is not 0 for a buff, while a stun gives 8 & 64 = 0.
   */
  isBuff({ _state_type }: StateDataConfig) {
    return (_state_type & ESkillStateType.ESkillStateType_Buff) !== 0;
  }

  /**
   * The exact opposite of `isBuff`, so types such as Display and Control count as debuffs too.
   */
  isDebuff(row: StateDataConfig) {
    return !this.isBuff(row);
  }
}

/** Unit type, profession, sight and skills of every fighter. */
export class UnitDataConfigData extends FightConfigData<UnitDataConfig, TableUnit> {
  protected override parseConfig(row: TableUnit): UnitDataConfig {
    // `Skills` is made a string first because a cell with a single ID may be a number, which has
    // no `trim`. "11;12" becomes [11, 12], and an empty string becomes an empty list.
    return {
      ...row,
      ...PARSED_UNIT_COLUMNS,
      _unit_type: getMember(EUnitType, row.UnitType),
      _profession: getMember(EProfession, row.Profession),
      _skills: splitCell(`${row.Skills}`, ";").map(Number),
    };
  }
}

/**
 * Adds no conversion of its own. The health of a guild boss is read from here by the boss's unit
 * ID.
 */
export class NPCAttributeConfigData extends FightConfigData<NPCAttributeConfig> {}

// The names must equal the keys of `ConfigLoadEntries` above, which give `ConfigLoad` its types.
registerAccessor("SkillData", (tables) => new SkillDataConfigData(tables.SkillDataConfigData));
registerAccessor("StateData", (tables) => new StateDataConfigData(tables.StateDataConfigData));
registerAccessor("UnitData", (tables) => new UnitDataConfigData(tables.UnitDataConfigData));
registerAccessor("NpcAttributeData", (tables) => new NPCAttributeConfigData(tables.NpcAttributeData));
registerAccessor("GloopHandBookData", (tables) => new GloopHandBookData(tables.GloopHandBookData));
