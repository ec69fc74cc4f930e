import type {
  ActingUnit,
  FightUnit,
  RunParams,
  SkillActionContext,
} from "#scripts/battle/definitions/battle_types";
import { EUnitContext, getEnumValue } from "#scripts/battle/definitions/skill_enum";
import { NumberParam } from "./param_action";
import type { StringParser } from "./string_parser";

export interface SkillCondition {
  checkSkillCondition(unit: ActingUnit, context: SkillActionContext, params: RunParams): boolean;
}

type Comparison = (left: number, right: number) => boolean;

const COMPARISONS: Readonly<Record<string, Comparison>> = {
  "<": (left, right) => left < right,
  ">": (left, right) => left > right,
  "==": (left, right) => left === right,
  "!=": (left, right) => left !== right,
  "<=": (left, right) => left <= right,
  ">=": (left, right) => left >= right,
};

const COMPARISON = /[\s,]*([<>]=?|==|!=)/y;

const parseNumber = (parser: StringParser) => {
  const number = new NumberParam();
  return number.parseParam(parser) ? number : null;
};

const parseUnit = (parser: StringParser) =>
  getEnumValue(EUnitContext, parser.getToken()) ?? EUnitContext.EUnitContext_Self;

/** Parses a comparison, such as `Cmp,(Random,1,100),<,21`. */
function parseComparison(parser: StringParser): SkillCondition | null {
  const left = parseNumber(parser);
  const compare = COMPARISONS[parser.match(COMPARISON) ?? ""];
  const right = parseNumber(parser);
  if (!left || !compare || !right) return null;
  return {
    checkSkillCondition: (unit, context, params) =>
      compare(left.getValue(unit, context, params), right.getValue(unit, context, params)),
  };
}

function countStates(unit: FightUnit, stateId: number) {
  let count = 0;
  for (const state of unit._unit_states) if (state._state_sid === stateId) count++;
  return count;
}

/**
 * Parses `CheckState,913006002,1,EUnitContext_Self`: whether the unit has the state at least this many times.
 */
function parseHasState(parser: StringParser): SkillCondition | null {
  const stateId = parseNumber(parser);
  const count = parseNumber(parser);
  if (!stateId || !count) return null;
  const who = parseUnit(parser);
  return {
    checkSkillCondition(unit, context, params) {
      const holder = context.getContextUnit(unit, who);
      if (!holder) return false;
      const stateCount = countStates(holder, stateId.getValue(unit, context, params));
      return stateCount >= count.getValue(unit, context, params);
    },
  };
}

/** Parses `CheckNotState,913206001,EUnitContext_Self`: whether the unit doesn't have the state. */
function parseLacksState(parser: StringParser): SkillCondition | null {
  const stateId = parseNumber(parser);
  if (!stateId) return null;
  const who = parseUnit(parser);
  return {
    checkSkillCondition(unit, context, params) {
      const holder = context.getContextUnit(unit, who);
      return !holder || countStates(holder, stateId.getValue(unit, context, params)) === 0;
    },
  };
}

/** Whether the unit is a boss. Used where the script runs on the target. */
const targetIsBoss: SkillCondition = { checkSkillCondition: (unit) => unit?.isBoss() ?? false };

const CONDITIONS = new Map<string, (parser: StringParser) => SkillCondition | null>([
  ["Cmp", parseComparison],
  ["CheckState", parseHasState],
  ["CheckNotState", parseLacksState],
  ["CheckTargetIsBoss", () => targetIsBoss],
]);

/** Joins conditions into one, which checks them in written order until the result is known. */
function joinConditions(conditions: SkillCondition[], decisiveResult: boolean): SkillCondition {
  if (conditions.length === 1) return conditions[0];
  return {
    checkSkillCondition(unit, context, params) {
      for (const condition of conditions) {
        if (condition.checkSkillCondition(unit, context, params) === decisiveResult) return decisiveResult;
      }
      return !decisiveResult;
    },
  };
}

/**
 * Parses conditions. Those joined by "&" must all be met. Of groups joined by "|", one is enough. Returns
 * null if one is invalid.
 */
export function parseSkillCondition(parser: StringParser): SkillCondition | null {
  const groups: SkillCondition[] = [];
  do {
    const conditions: SkillCondition[] = [];
    do {
      const condition = CONDITIONS.get(parser.getToken())?.(parser);
      if (!condition) return null;
      conditions.push(condition);
    } while (parser.accept("&"));
    groups.push(joinConditions(conditions, false));
  } while (parser.accept("|"));
  return joinConditions(groups, true);
}
