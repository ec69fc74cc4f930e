import { NumberParam } from "./param_action";
import type { StringParser } from "./string_parser";

/** The next argument, or this default where there is none. */
export function readNumber(parser: StringParser, fallback = 0): NumberParam {
  const number = new NumberParam();
  number._value = fallback;
  number.parseParam(parser);
  return number;
}

/** A name out of an enumeration, by its number. */
export function readMember<E extends Record<string, string | number>>(
  parser: StringParser,
  members: E,
  fallback: number,
): number {
  const value = members[parser.getToken()];
  return typeof value === "number" ? value : fallback;
}
