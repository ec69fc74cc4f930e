import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/facts/battle_types";
import { EUnitContext, enumValue } from "#scripts/battle/facts/skill_enum";
import type { StringParser } from "./string_parser";

type ActionClass = new () => SkillAction;
type FormParser = (parser: StringParser) => SkillAction | null;

/**
 * One step of a skill script. It is built once, when its table row is loaded, and then serves every unit and
 * every fight: whatever it reads or changes lives in the units, the field, the context or the params.
 */
export abstract class SkillAction {
  /** Keyword to action. Every topic of actions adds its own, see `ActionRegistor`. */
  static readonly _act_creator = new Map<string, ActionClass>();
  /** What begins with a mark instead of a keyword. */
  static readonly _forms = new Map<string, FormParser>();

  /** Works on a unit that its arguments name. */
  _need_context_unit = false;
  /** Can take back what it did. */
  _undo_flag = false;
  _need_field = true;
  /** Set while the arguments are read, when the action can't run without what is missing there. */
  _malformed = false;
  protected _unit_context = EUnitContext.EUnitContext_Self;

  /** Reads one action: a statement, or what stands in parentheses where a number is wanted. */
  static parseSkillAction(parser: StringParser): SkillAction | null {
    parser.skipSpace();
    for (const [mark, parse] of SkillAction._forms) {
      if (parser._str.startsWith(mark, parser._cur)) return parse(parser);
    }
    const actionClass = SkillAction._act_creator.get(parser.getToken());
    return actionClass ? ActionRegistor.createAction(actionClass, parser) : null;
  }

  /** Reads the arguments, the cursor standing behind the keyword. */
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

  /** Asks for the action's value. */
  doNumberAction(unit: ActingUnit, context: SkillActionContext, params: RunParams = null): number {
    return this.innerDoSkillAction(unit, context, params);
  }

  doStringAction(_unit: ActingUnit, _context: SkillActionContext, _params: RunParams = null): string {
    return "";
  }

  /** Takes back exactly what a run with the same arguments did. */
  undoSkillAction(_unit: ActingUnit, _context: SkillActionContext, _params: RunParams = null): void {}

  /** Reads the word, mostly the last one and often left out, that says which unit is meant. */
  protected parseUnitContext(parser: StringParser) {
    this._unit_context = enumValue(EUnitContext, parser.getToken()) ?? EUnitContext.EUnitContext_Self;
  }

  protected getContextUnit(unit: ActingUnit, context: SkillActionContext): ActingUnit {
    return context.getContextUnit(unit, this._unit_context);
  }
}

/** Makes keywords known: `ActionRegistor.register({ GetNum: GetNumberAction })`. */
export const ActionRegistor = {
  register(actions: Readonly<Record<string, ActionClass>>) {
    for (const [keyword, actionClass] of Object.entries(actions)) {
      SkillAction._act_creator.set(keyword, actionClass);
    }
  },

  /** What `initAction` answers does not count: arguments may be left out, and then have their defaults. */
  createAction(actionClass: ActionClass, parser: StringParser): SkillAction | null {
    const action = new actionClass();
    action.initAction(parser);
    return action._malformed ? null : action;
  },
};
