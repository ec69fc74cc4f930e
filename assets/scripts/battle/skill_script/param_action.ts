import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

const SEPARATOR = /\s*[,:]?\s*/y;
const NUMBER_PATTERN = /(-?\d+(?:\.\d+)?)/y;

/** A number in a script: a literal, or the value of an action. */
export class NumberParam {
  /** The literal number. A value set before parsing is the default. */
  _value = 0;
  private action: SkillAction | null = null;

  /** Parses the next argument. If there is none, the cursor doesn't move. */
  parseParam(parser: StringParser): boolean {
    const start = parser._cur;
    parser.match(SEPARATOR);
    const written = parser.match(NUMBER_PATTERN);
    if (written !== undefined) {
      this._value = Number(written);
      return true;
    }
    if (parser.accept("(")) return this.parseNested(parser);
    if (parser.getCurStr() === "p" && parser.getCurStr(1) === "(") {
      this.action = SkillAction.parseSkillAction(parser);
      return this.action !== null;
    }
    parser._cur = start;
    return false;
  }

  getValue(unit: ActingUnit, context: SkillActionContext, params: RunParams): number {
    return this.action ? this.action.doNumberAction(unit, context, params) : this._value;
  }

  private parseNested(parser: StringParser) {
    const closing = parser.findEnd();
    this.action = SkillAction.parseSkillAction(parser);
    if (!this.action) parser.reportError();
    parser._cur = closing + 1;
    return this.action !== null;
  }
}

/** A name in a script. */
export class StringParam {
  private text = "";

  parseParam(parser: StringParser): boolean {
    this.text = parser.getToken();
    return this.text !== "";
  }

  getStringValue(): string {
    return this.text;
  }
}

/** Parses the values in parentheses, if there are any. */
export function parseValueList(parser: StringParser): NumberParam[] {
  const values: NumberParam[] = [];
  if (!parser.accept("(")) return values;
  const closing = parser.findEnd();
  while (parser._cur < closing) {
    const value = new NumberParam();
    if (!value.parseParam(parser)) break;
    values.push(value);
  }
  parser._cur = closing + 1;
  return values;
}
