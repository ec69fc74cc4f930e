import { signsOf } from "./cut_text";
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
  if (code < 0x2e80) return false;
  return (code < 0xfe50 && !(code >= 0xa000 && code < 0xac00)) || (code >= 0xff00 && code < 0xfff0);
}

/** Little pictures in colours of their own, as wide as they are high. */
export function isEmoji(sign: string) {
  return /\p{Emoji_Presentation}|\ufe0f/u.test(sign);
}

/** No line begins with one of the first, or ends with one of the second. */
const closing = new Set("、。，．：；？！…—）」』】》〉〕％”’,.:;?!)]}%");
const opening = new Set("（「『【《〈〔“‘([{");
/** Hours or minutes: their number and their unit stand in one line. */
const TIME = /\d+ ?(?:(?:h|min)\b|小时|小時|分钟|分鐘)/y;

const codeOf = (char: string) => char.codePointAt(0) ?? 0;

/** Whether a line may end between two letters. Blanks stay with the word before them. */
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
  for (const sign of signsOf(text)) width += advance(sign, measure);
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
    // A single word longer than the line is cut where it must be.
    while (textWidth(line.trimEnd(), measure) > width && [...signsOf(line.trimEnd())].length > 1) {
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
  for (const sign of signsOf(text)) {
    used += advance(sign, measure);
    if (used > width && head !== "") break;
    head += sign;
  }
  return head;
}

/** Where the time ends that begins at a place; the place itself where none does. */
function endOfTime(text: string, place: number) {
  TIME.lastIndex = place;
  return TIME.test(text) ? TIME.lastIndex : place;
}

/** What stays together in a line: words and wide signs, with the blanks and marks that belong to them. */
export function wordsOf(text: string): string[] {
  const words: string[] = [];
  let word = "";
  let before = "";
  let place = 0;
  let whole = 0;
  for (const sign of signsOf(text)) {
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
