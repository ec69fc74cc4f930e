import { NumberParam } from "./param_action";
import type { StringParser } from "./string_parser";

/** Reads the next argument. Returns the fallback if there is none. */
export function readNumber(parser: StringParser, fallback = 0): NumberParam {
  const number = new NumberParam();
  number._value = fallback;
  number.parseParam(parser);
  return number;
}

/** Reads the name of an enum member and returns the member's number. */
export function readEnumMember<E extends Record<string, string | number>>(
  parser: StringParser,
  members: E,
  fallback: number,
): number {
  const value = members[parser.getToken()];
  return typeof value === "number" ? value : fallback;
}
