import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { NumberParam } from "./param_action";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

/** Sets a variable: `$id=value`. */
class SASetVariable extends SkillAction {
  constructor(
    private readonly id: NumberParam,
    private readonly value: NumberParam,
  ) {
    super();
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const id = this.id.getValue(unit, context, params);
    context.setVariable(id, this.value.getValue(unit, context, params));
    return 0;
  }
}

/** Returns a variable: `$id`. */
class SAGetVariable extends SkillAction {
  constructor(private readonly id: NumberParam) {
    super();
  }

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    return context.getVariable(this.id.getValue(unit, context, params));
  }
}

/** Returns a level variable: `#number`. It is 0, because no skill sets these variables. */
class SAGetLevelVariable extends SkillAction {
  constructor(private readonly number: number) {
    super();
  }

  override innerDoSkillAction(_unit: ActingUnit, context: SkillActionContext) {
    return context.getLevelVariable(this.number);
  }
}

/** Returns a parameter of the script, or the default: `p(index,default)`. */
class SAGetParam extends SkillAction {
  constructor(
    private readonly index: number,
    private readonly fallback: number,
  ) {
    super();
  }

  override innerDoSkillAction(_unit: ActingUnit, _context: SkillActionContext, params: RunParams) {
    return params && this.index < params.length ? params[this.index] : this.fallback;
  }
}

function parseVariable(parser: StringParser) {
  parser.skip(1);
  const id = new NumberParam();
  id.parseParam(parser);
  parser.skipSpace();
  // Only set the variable if a value follows. "$1==2" is a comparison.
  if (parser.getCurStr() !== "=" || parser.getCurStr(1) === "=") return new SAGetVariable(id);
  parser.skip(1);
  const value = new NumberParam();
  value.parseParam(parser);
  return new SASetVariable(id, value);
}

function parseLevelVariable(parser: StringParser) {
  parser.skip(1);
  return new SAGetLevelVariable(Number(parser.getToken()));
}

const INDEX_PATTERN = /p\(\s*(\d+)\s*/y;
const FALLBACK_PATTERN = /,\s*(-?\d+(?:\.\d+)?)\s*/y;

function parseParamReference(parser: StringParser) {
  const start = parser._cur;
  const index = parser.match(INDEX_PATTERN);
  const fallback = parser.match(FALLBACK_PATTERN) ?? 0;
  if (index !== undefined && parser.accept(")")) return new SAGetParam(Number(index), Number(fallback));
  parser._cur = start;
  return null;
}

SkillAction._forms.set("$", parseVariable);
SkillAction._forms.set("#", parseLevelVariable);
SkillAction._forms.set("p(", parseParamReference);

/** Base class for actions that calculate a value from two numbers. */
abstract class PairAction extends SkillAction {
  protected readonly first = new NumberParam();
  protected readonly second = new NumberParam();

  override initAction(parser: StringParser) {
    this.first.parseParam(parser);
    return this.second.parseParam(parser);
  }
}

/** Returns the larger number. Unlike `Math.max`, returns the second if the first is NaN. */
class MaxAction extends PairAction {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit) return 0;
    const first = this.first.getValue(unit, context, params);
    const second = this.second.getValue(unit, context, params);
    if (first > second) return first;
    return second;
  }
}

/** Returns the smaller number. Unlike `Math.min`, returns the second if the first is NaN. */
class MinAction extends PairAction {
  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!unit) return 0;
    const first = this.first.getValue(unit, context, params);
    const second = this.second.getValue(unit, context, params);
    if (first < second) return first;
    return second;
  }
}

/**
 * Draws a random whole number from a range. As a statement, it draws none, because this would change the
 * fight's random sequence.
 */
class RandomNumAction extends PairAction {
  override doNumberAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null) {
    const low = this.first.getValue(unit, context, params);
    const high = this.second.getValue(unit, context, params);
    return unit?._fight_field?._rand.RandRange(low, high) ?? 0;
  }
}

ActionRegistor.register({ Max: MaxAction, Min: MinAction, Random: RandomNumAction });
