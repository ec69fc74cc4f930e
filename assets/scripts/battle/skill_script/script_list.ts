import "./all_actions";
import { NumberParam } from "./param_action";
import { SkillAction } from "./skill_action";
import { parseSkillCondition, type SkillCondition } from "./skill_condition";
import { StringParser } from "./string_parser";

/** A ";" always separates, also within parentheses. A piece with a mistake is left out. */
function parseList<Item>(script: string, parse: (parser: StringParser) => Item | null): Item[] {
  return script.split(";").flatMap((piece) => parse(new StringParser(piece.trim())) ?? []);
}

/** The actions of a table cell. */
export function parseActions(script: string): SkillAction[] {
  return parseList(script, SkillAction.parseSkillAction);
}

/** The conditions of a table cell, which must all hold. */
export function parseConditions(script: string): SkillCondition[] {
  return parseList(script, parseSkillCondition);
}

/** The numbers of a table cell, one behind the other. */
export function parseNumbers(script: string): NumberParam[] {
  const parser = new StringParser(script);
  const numbers: NumberParam[] = [];
  for (let number = new NumberParam(); number.parseParam(parser); number = new NumberParam()) {
    numbers.push(number);
  }
  return numbers;
}
