import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { ActionRegistor, SkillAction } from "./skill_action";
import { parseSkillCondition, type SkillCondition } from "./skill_condition";
import type { StringParser } from "./string_parser";

const OPENING_PATTERN = /\s*,?\s*(\()/y;

/** Parses the next parentheses and skips them. Returns null if there are none or they are invalid. */
function parseParentheses<Content>(parser: StringParser, parse: (parser: StringParser) => Content | null) {
  if (!parser.match(OPENING_PATTERN)) return null;
  const closing = parser.findEnd();
  const content = parse(parser);
  if (content) parser._cur = closing + 1;
  return content;
}

/** Parses actions joined by "&". The list may be empty. */
function parseGroup(parser: StringParser): SkillAction[] | null {
  const actions: SkillAction[] = [];
  if (parser.getCurStr() === ")") return actions;
  do {
    const action = SkillAction.parseSkillAction(parser);
    if (!action) return null;
    actions.push(action);
    parser._cur = parser.findEnd("&");
  } while (parser.accept("&"));
  return actions;
}

/** Runs the actions as statements and returns the result of the last one. */
function runGroup(
  actions: SkillAction[],
  unit: ActingUnit,
  context: SkillActionContext,
  params: RunParams,
): number {
  let result = 0;
  for (const action of actions) result = action.doSkillAction(unit, context, params);
  return result;
}

/** Runs one of two lists of actions: `IfElse(condition),(actions),(other actions)`. */
class IfElseAction extends SkillAction {
  private _action_condtion!: SkillCondition;
  private _if_actions: SkillAction[] = [];
  private _else_actions: SkillAction[] = [];

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const isMet = this._action_condtion.checkSkillCondition(unit, context, params);
    return runGroup(isMet ? this._if_actions : this._else_actions, unit, context, params);
  }

  override initAction(parser: StringParser) {
    const condition = parseParentheses(parser, parseSkillCondition);
    if (!condition) return this.fail(parser, 1);
    const ifActions = parseParentheses(parser, parseGroup);
    if (!ifActions) return this.fail(parser, 2);
    const elseActions = parser.getCurStr() === "," ? parseParentheses(parser, parseGroup) : [];
    if (!elseActions) return this.fail(parser, 3);
    this._action_condtion = condition;
    this._if_actions = ifActions;
    this._else_actions = elseActions;
    return true;
  }

  private fail(parser: StringParser, part: number) {
    parser.reportError(`!!!${part} skill config error:`);
    this.isMalformed = true;
    return false;
  }
}

/** Runs actions if a condition is met: `CondAction(condition),(actions)`. */
class ConditionAction extends SkillAction {
  private _action_condtion!: SkillCondition;
  private _actions: SkillAction[] = [];

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    if (!this._action_condtion.checkSkillCondition(unit, context, params)) return 0;
    return runGroup(this._actions, unit, context, params);
  }

  override initAction(parser: StringParser) {
    const condition = parseParentheses(parser, parseSkillCondition);
    const actions = condition && parseParentheses(parser, parseGroup);
    this.isMalformed = !actions?.length;
    if (!condition || !actions?.length) return false;
    this._action_condtion = condition;
    this._actions = actions;
    return true;
  }
}

ActionRegistor.register({ IfElse: IfElseAction, CondAction: ConditionAction });
