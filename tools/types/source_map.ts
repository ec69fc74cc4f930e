const DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

/** A place in the generated file, and where its source is. All numbers count from 0. */
export interface Mapping {
  generatedLine: number;
  generatedColumn: number;
  source: string;
  line: number;
  column: number;
}

/** Returns a source map. The mappings are in the order of their lines, with at most one for each line. */
export function createSourceMap(file: string, mappings: Mapping[]) {
  let text = "";
  let last = { generatedLine: 0, line: 0, column: 0 };
  for (const [index, mapping] of mappings.entries()) {
    const { generatedLine, generatedColumn, line, column } = mapping;
    const numbers = [generatedColumn, index && 1, line - last.line, column - last.column];
    text += ";".repeat(generatedLine - last.generatedLine) + numbers.map(encode).join("");
    last = mapping;
  }
  return JSON.stringify({
    version: 3,
    file,
    sources: mappings.map(({ source }) => source),
    names: [],
    mappings: text,
  });
}

/** Encodes a number as five bits per digit, with the sign in the lowest bit. */
const encode = (value: number) => encodeBits(Math.abs(value) * 2 + (value < 0 ? 1 : 0));

const encodeBits = (bits: number): string =>
  bits < 32 ? DIGITS[bits] : DIGITS[(bits % 32) + 32] + encodeBits(Math.floor(bits / 32));
