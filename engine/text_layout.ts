import { advances } from "./font_metrics";

/** What decides the width of a text. */
export interface TextMeasure {
  fontSize: number;
  /** 600 or 700. */
  weight: number;
  /** Between letters, as a share of the size. */
  spacing: number;
}

export interface TextLine {
  text: string;
  width: number;
}

/** Signs of the east are as wide as they are high, and a line may break beside each of them. */
function isWide(code: number) {
  return code >= 0x2e80 && code < 0xfe50 && !(code >= 0xa000 && code < 0xac00);
}

function advance(char: string, { fontSize, weight, spacing }: TextMeasure) {
  const code = char.codePointAt(0) ?? 0;
  const width = isWide(code) || code > 0xff00 ? 1 : (advances(weight)[char] ?? 0.6);
  return (width + spacing) * fontSize;
}

export function textWidth(text: string, measure: TextMeasure) {
  let width = 0;
  for (const char of text) width += advance(char, measure);
  return width;
}

/** Breaks a text at its line ends and, where a width is given, between words and wide signs. */
export function breakLines(text: string, measure: TextMeasure, width = Number.POSITIVE_INFINITY): TextLine[] {
  const lines: TextLine[] = [];
  for (const paragraph of text.split("\n")) breakParagraph(paragraph, measure, width, lines);
  return lines;
}

function breakParagraph(text: string, measure: TextMeasure, width: number, lines: TextLine[]) {
  let line = "";
  let used = 0;
  for (const part of parts(text)) {
    const length = textWidth(part, measure);
    if (used + textWidth(part.trimEnd(), measure) <= width || line === "") {
      line += part;
      used += length;
    } else {
      lines.push(finished(line, measure));
      line = part.trimStart();
      used = textWidth(line, measure);
    }
    // A single word longer than the line is cut where it must be.
    while (textWidth(line.trimEnd(), measure) > width && [...line.trimEnd()].length > 1) {
      const head = fitting(line, measure, width);
      lines.push(finished(head, measure));
      line = line.slice(head.length);
      used = textWidth(line, measure);
    }
  }
  lines.push(finished(line, measure));
}

function finished(line: string, measure: TextMeasure): TextLine {
  const text = line.trimEnd();
  return { text, width: textWidth(text, measure) };
}

function fitting(text: string, measure: TextMeasure, width: number) {
  let head = "";
  let used = 0;
  for (const char of text) {
    used += advance(char, measure);
    if (used > width && head !== "") break;
    head += char;
  }
  return head;
}

/** Words with the blanks behind them, and wide signs one by one. */
function parts(text: string): string[] {
  const found: string[] = [];
  let word = "";
  for (const char of text) {
    const wide = isWide(char.codePointAt(0) ?? 0);
    if (wide || (char !== " " && word.endsWith(" "))) {
      if (word) found.push(word);
      word = "";
    }
    if (wide) found.push(char);
    else word += char;
  }
  if (word) found.push(word);
  return found;
}
