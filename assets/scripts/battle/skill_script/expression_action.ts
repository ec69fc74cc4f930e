import type { ActingUnit, RunParams, SkillActionContext } from "#scripts/battle/definitions/battle_types";
import { NumberParam } from "./param_action";
import { ActionRegistor, SkillAction } from "./skill_action";
import type { StringParser } from "./string_parser";

interface ExpressionOp {
  _op_ch: string;
  /** Number of operands to read before the operator is applied. */
  _op_stack_index: number;
}

const OPERATOR_PRIORITIES: Readonly<Record<string, number>> = {
  "(": 0,
  "+": 1,
  "-": 1,
  "*": 2,
  "/": 2,
  "%": 2,
};

const operator_string = "+-*/()%";

const getPriorityValue = (operator: string) => OPERATOR_PRIORITIES[operator] ?? -1;
const isOperator = (character: string) => character !== "" && operator_string.includes(character);
const isNumber = (character: string) => character >= "0" && character <= "9";

function calculate(left: number, operator: string, right: number) {
  if (operator === "+") return left + right;
  if (operator === "-") return left - right;
  if (operator === "*") return left * right;
  if (operator === "/") return left / right;
  return left % right;
}

/** Operand stack of all expressions, nested ones included. Each expression only pops what it has pushed. */
const operandStack: number[] = [];
const popOperand = (bottom: number) =>
  operandStack.length > bottom ? (operandStack.pop() as number) : Number.NaN;

/**
 * Calculates an expression, such as `Ex(1+(GetNum,913222)*2)`. Stores the operands in written order and the
 * operators in order of execution.
 */
class ExpressionAction extends SkillAction {
  override _undo_flag = true;
  private _numbers: NumberParam[] = [];
  private _ops: ExpressionOp[] = [];

  override innerDoSkillAction(unit: ActingUnit, context: SkillActionContext, params: RunParams) {
    const numbers = this._numbers;
    if (numbers.length === 1 && this._ops.length === 0) return numbers[0].getValue(unit, context, params);
    const bottom = operandStack.length;
    let read = 0;
    for (const operator of this._ops) {
      while (read < operator._op_stack_index)
        operandStack.push(numbers[read++].getValue(unit, context, params));
      const right = popOperand(bottom);
      operandStack.push(calculate(popOperand(bottom), operator._op_ch, right));
    }
    const result = popOperand(bottom);
    operandStack.length = bottom;
    return result;
  }

  override initAction(parser: StringParser) {
    if (!parser.accept("(")) return false;
    const closing = parser.findEnd();
    if (this.parseExpression(parser)) return true;
    parser.reportError("skill expression not understood:");
    parser._cur = closing + 1;
    this._numbers = [];
    this._ops = [];
    return false;
  }

  private parseExpression(parser: StringParser) {
    const operators = ["("];
    let openingPosition = parser._cur - 1;
    // Distinguishes a minus that subtracts from a negative sign.
    let followsOperand = false;
    while (operators.length > 0 && !parser.isEnd()) {
      parser.skipSpace();
      const character = parser.getCurStr();
      const next = parser.getCurStr(1);
      if (isNumber(character) || (character === "-" && !followsOperand && isNumber(next))) {
        this.parseOperand(parser);
        followsOperand = true;
      } else if (character === "p" && next === "(") {
        // Leave `followsOperand` as it is. Therefore, the minus in `2*p(0,0)-1` counts as a sign.
        if (!this.parseOperand(parser)) return false;
      } else if (character === "(") {
        openingPosition = parser._cur;
        parser.skip(1);
        operators.push("(");
        followsOperand = true;
      } else if (isOperator(character)) {
        parser.skip(1);
        followsOperand = this.readOperator(character, operators, followsOperand);
      } else {
        // Parse this as an operand, because the parentheses that were just opened contain an action.
        if (parser._str.slice(openingPosition + 1, parser._cur).trim() !== "") return false;
        operators.pop();
        parser._cur = openingPosition;
        this.parseOperand(parser);
        followsOperand = true;
      }
    }
    return true;
  }

  private parseOperand(parser: StringParser) {
    const operand = new NumberParam();
    this._numbers.push(operand);
    return operand.parseParam(parser);
  }

  /** Handles an operator. Returns whether a minus that comes next would subtract, instead of being a sign. */
  private readOperator(operator: string, operators: string[], followsOperand: boolean) {
    if (operator === ")") {
      while (operators.at(-1) !== "(") this.applyOperator(operators);
      operators.pop();
      return true;
    }
    if (operator === "-" && !followsOperand) {
      const factor = new NumberParam();
      factor._value = -1;
      this._numbers.push(factor);
      operators.push("*");
      return true;
    }
    while (getPriorityValue(operator) <= getPriorityValue(operators.at(-1) ?? "("))
      this.applyOperator(operators);
    operators.push(operator);
    return false;
  }

  private applyOperator(operators: string[]) {
    this._ops.push({ _op_ch: operators.pop() as string, _op_stack_index: this._numbers.length });
  }
}

ActionRegistor.register({ Ex: ExpressionAction });
