import "./all_actions";
import { NumberParam } from "./param_action";
import { SkillAction } from "./skill_action";
import { parseSkillCondition, type SkillCondition } from "./skill_condition";
import { StringParser } from "./string_parser";

/** Parses a list separated by ";", which separates even within parentheses. Leaves out invalid items. */
function parseList<Item>(script: string, parse: (parser: StringParser) => Item | null): Item[] {
  return script.split(";").flatMap((piece) => parse(new StringParser(piece.trim())) ?? []);
}

/** Parses the actions in a table cell. */
export function parseActions(script: string): SkillAction[] {
  return parseList(script, SkillAction.parseSkillAction);
}

/** Parses the conditions in a table cell. All of them must be met. */
export function parseConditions(script: string): SkillCondition[] {
  return parseList(script, parseSkillCondition);
}

/** Parses the numbers in a table cell. */
export function parseNumbers(script: string): NumberParam[] {
  const parser = new StringParser(script);
  const numbers: NumberParam[] = [];
  for (let number = new NumberParam(); number.parseParam(parser); number = new NumberParam()) {
    numbers.push(number);
  }
  return numbers;
}
