import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { EUnitContext, getEnumValue } from "#scripts/battle/definitions/skill_enum";
import type { StringParser } from "./string_parser";

type ActionClass = new () => SkillAction;
type FormParser = (parser: StringParser) => SkillAction | null;

/**
 * A step of a skill script. It is created once, when its table row loads, and shared by all units and fights.
 * Everything that it reads or changes is therefore in the units, the field, the context or the params.
 */
export abstract class SkillAction {
  /** Action classes by keyword. Each file of actions adds its own, see `ActionRegistor`. */
  static readonly _act_creator = new Map<string, ActionClass>();
  /** Parsers for actions that begin with a symbol instead of a keyword. */
  static readonly _forms = new Map<string, FormParser>();

  /** Not in use: no code reads it. */
  _need_context_unit = false;
  /** Not in use: no code reads it. */
  _undo_flag = false;
  _need_field = true;
  /** Set while parsing if a required argument is missing. */
  isMalformed = false;
  protected unitContext = EUnitContext.EUnitContext_Self;

  /**
   * Parses one action: a statement, or a value in parentheses where a number is expected. Returns null if the
   * keyword is unknown or a required argument is missing.
   */
  static parseSkillAction(parser: StringParser): SkillAction | null {
    parser.skipSpace();
    for (const [mark, parse] of SkillAction._forms) {
      if (parser._str.startsWith(mark, parser._cur)) return parse(parser);
    }
    const actionClass = SkillAction._act_creator.get(parser.getToken());
    return actionClass ? ActionRegistor.createAction(actionClass, parser) : null;
  }

  /** Parses the arguments. The cursor is after the keyword. */
  initAction(_parser: StringParser): boolean {
    return false;
  }

  innerDoSkillAction(_unit: ActingUnit, _context: SkillActionContext, _params: RunParams): number {
    return 0;
  }

  /** Runs the action as a statement. */
  doSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null): number {
    return this.innerDoSkillAction(unit, context, params);
  }

  /** Returns the action's value. */
  doNumberAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null): number {
    return this.innerDoSkillAction(unit, context, params);
  }

  doStringAction(_unit: ActingUnit, _context: SkillActionContext, _params: RunParams = null): string {
    return "";
  }

  /** Undoes what the action has changed. By default, it does nothing, so the changes last. */
  undoSkillAction(_unit: ActingUnit, _context: SkillActionContext, _params: RunParams = null): void {}

  /** Parses the unit that the action applies to. It is optional, and usually the last argument. */
  protected parseUnitContext(parser: StringParser) {
    this.unitContext = getEnumValue(EUnitContext, parser.getToken()) ?? EUnitContext.EUnitContext_Self;
  }

  protected getContextUnit(unit: ActingUnit, context: SkillActionContext): ActingUnit {
    return context.getContextUnit(unit, this.unitContext);
  }
}

/** Registers keywords: `ActionRegistor.register({ GetNum: GetNumberAction })`. */
export const ActionRegistor = {
  register(actions: Readonly<Record<string, ActionClass>>) {
    for (const [keyword, actionClass] of Object.entries(actions)) {
      SkillAction._act_creator.set(keyword, actionClass);
    }
  },

  /**
   * Creates an action and parses its arguments. Returns null if a required argument is missing; the others
   * have defaults, so the result of `initAction` doesn't matter.
   */
  createAction(actionClass: ActionClass, parser: StringParser): SkillAction | null {
    const action = new actionClass();
    action.initAction(parser);
    return action.isMalformed ? null : action;
  },
};
