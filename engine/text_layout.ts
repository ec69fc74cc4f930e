import { advances } from "./font_metrics";
import { splitGraphemes } from "./truncate_text";

/** Font settings that determine the width of a text. */
export interface TextMeasure {
  fontSize: number;
  /** 600 or 700. */
  weight: number;
  /** Space between letters, as a share of the font size. */
  spacing: number;
}

export interface TextLine {
  text: string;
  width: number;
}

/** Whether a character is East Asian: as wide as it is high, and with possible line breaks on both sides. */
function isWide(code: number) {
  if (code < 0x2e80) return false;
  return (code < 0xfe50 && !(code >= 0xa000 && code < 0xac00)) || (code >= 0xff00 && code < 0xfff0);
}

/** Whether a character is an emoji. Emojis have their own colors and are as wide as they are high. */
export function isEmoji(sign: string) {
  return /\p{Emoji_Presentation}|\ufe0f/u.test(sign);
}

/** Characters that can't begin a line. */
const closing = new Set("、。，．：；？！…—）」』】》〉〕％”’,.:;?!)]}%");
/** Characters that can't end a line. */
const opening = new Set("（「『【《〈〔“‘([{");
/** A number of hours or minutes, which stays on the same line as its unit. */
const TIME_PATTERN = /\d+ ?(?:(?:h|min)\b|小时|小時|分钟|分鐘)/y;

const codeOf = (char: string) => char.codePointAt(0) ?? 0;

/** Whether a line may break between two letters. Spaces stay with the word before them. */
export function breaksBetween(before: string, after: string) {
  if (after === " ") return false;
  if (before === " ") return true;
  if (!isWide(codeOf(before)) && !isWide(codeOf(after))) return false;
  return !closing.has(after) && !opening.has(before);
}

function advance(sign: string, { fontSize, weight, spacing }: TextMeasure) {
  const code = codeOf(sign);
  const isSquare = isWide(code) || code > 0xff00;
  const width = isSquare ? 1 : (advances(weight)[sign] ?? (isEmoji(sign) ? 1 : 0.6));
  return (width + spacing) * fontSize;
}

export function textWidth(text: string, measure: TextMeasure) {
  let width = 0;
  for (const sign of splitGraphemes(text)) width += advance(sign, measure);
  return width;
}

/** Splits a text into lines: at newlines and, if a width is given, between words and wide characters. */
export function breakLines(text: string, measure: TextMeasure, width = Number.POSITIVE_INFINITY): TextLine[] {
  const lines: TextLine[] = [];
  for (const paragraph of text.split("\n")) breakParagraph(paragraph, measure, width, lines);
  return lines;
}

function breakParagraph(text: string, measure: TextMeasure, width: number, lines: TextLine[]) {
  let line = "";
  let used = 0;
  for (const part of wordsOf(text)) {
    const length = textWidth(part, measure);
    if (used + textWidth(part.trimEnd(), measure) <= width || line === "") {
      line += part;
      used += length;
    } else {
      lines.push(finished(line, measure));
      line = part.trimStart();
      used = textWidth(line, measure);
    }
    // Split a single word that is longer than the line.
    while (textWidth(line.trimEnd(), measure) > width && [...splitGraphemes(line.trimEnd())].length > 1) {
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
  for (const sign of splitGraphemes(text)) {
    used += advance(sign, measure);
    if (used > width && head !== "") break;
    head += sign;
  }
  return head;
}

/** Returns the index after the hours or minutes that begin at `place`, or `place` if there are none. */
function endOfTime(text: string, place: number) {
  TIME_PATTERN.lastIndex = place;
  return TIME_PATTERN.test(text) ? TIME_PATTERN.lastIndex : place;
}

/** Splits a text into parts that stay on one line: words and wide characters, with spaces and punctuation. */
export function wordsOf(text: string): string[] {
  const words: string[] = [];
  let word = "";
  let before = "";
  let place = 0;
  let whole = 0;
  for (const sign of splitGraphemes(text)) {
    if (word && place >= whole && breaksBetween(before, sign)) {
      words.push(word);
      word = "";
    }
    if (place >= whole && sign >= "0" && sign <= "9") whole = endOfTime(text, place);
    word += sign;
    before = sign;
    place += sign.length;
  }
  if (word) words.push(word);
  return words;
}
