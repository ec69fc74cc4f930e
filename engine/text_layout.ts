import { getLetterWidths } from "./font_metrics";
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
export function isEmoji(character: string) {
  return /\p{Emoji_Presentation}|\ufe0f/u.test(character);
}

/** Characters that can't begin a line, except after a space. */
const closing = new Set("、。，．：；？！…—）」』】》〉〕％”’,.:;?!)]}%");
/** Characters that can't end a line. */
const openingBrackets = new Set("（「『【《〈〔“‘([{");
/** A number of hours or minutes, which stays on the same line as its unit. */
const TIME_PATTERN = /\d+ ?(?:(?:h|min)\b|小时|小時|分钟|分鐘)/y;

const getCodePoint = (char: string) => char.codePointAt(0) ?? 0;

/** Whether a line may break between two letters. Spaces stay with the word before them. */
export function canBreakBetween(before: string, after: string) {
  if (after === " ") return false;
  if (before === " ") return true;
  if (!isWide(getCodePoint(before)) && !isWide(getCodePoint(after))) return false;
  return !closing.has(after) && !openingBrackets.has(before);
}

function measureCharacter(character: string, { fontSize, weight, spacing }: TextMeasure) {
  const code = getCodePoint(character);
  const isSquare = isWide(code) || code > 0xff00;
  const width = isSquare ? 1 : (getLetterWidths(weight)[character] ?? (isEmoji(character) ? 1 : 0.6));
  return (width + spacing) * fontSize;
}

export function measureTextWidth(text: string, measure: TextMeasure) {
  let width = 0;
  for (const character of splitGraphemes(text)) width += measureCharacter(character, measure);
  return width;
}

/**
 * Splits a text into lines: at newlines and, if a width is given, between words and wide characters. Words
 * that are longer than a line are split, too.
 */
export function breakLines(text: string, measure: TextMeasure, width = Number.POSITIVE_INFINITY): TextLine[] {
  const lines: TextLine[] = [];
  for (const paragraph of text.split("\n")) breakParagraph(paragraph, measure, width, lines);
  return lines;
}

function breakParagraph(text: string, measure: TextMeasure, width: number, lines: TextLine[]) {
  let line = "";
  let usedWidth = 0;
  for (const part of splitWords(text)) {
    const length = measureTextWidth(part, measure);
    if (usedWidth + measureTextWidth(part.trimEnd(), measure) <= width || line === "") {
      line += part;
      usedWidth += length;
    } else {
      lines.push(toTextLine(line, measure));
      line = part.trimStart();
      usedWidth = measureTextWidth(line, measure);
    }
    // Split a single word that is longer than the line.
    while (
      measureTextWidth(line.trimEnd(), measure) > width &&
      [...splitGraphemes(line.trimEnd())].length > 1
    ) {
      const head = getFittingStart(line, measure, width);
      lines.push(toTextLine(head, measure));
      line = line.slice(head.length);
      usedWidth = measureTextWidth(line, measure);
    }
  }
  lines.push(toTextLine(line, measure));
}

function toTextLine(line: string, measure: TextMeasure): TextLine {
  const text = line.trimEnd();
  return { text, width: measureTextWidth(text, measure) };
}

function getFittingStart(text: string, measure: TextMeasure, width: number) {
  let head = "";
  let used = 0;
  for (const character of splitGraphemes(text)) {
    used += measureCharacter(character, measure);
    if (used > width && head !== "") break;
    head += character;
  }
  return head;
}

/** Returns the index after the hours or minutes that begin at `start`, or `start` if there are none. */
function findEndOfTime(text: string, start: number) {
  TIME_PATTERN.lastIndex = start;
  return TIME_PATTERN.test(text) ? TIME_PATTERN.lastIndex : start;
}

/** Splits a text into parts that stay on one line: words and wide characters, with spaces and punctuation. */
export function splitWords(text: string): string[] {
  const words: string[] = [];
  let word = "";
  let before = "";
  let offset = 0;
  let unbreakableUntil = 0;
  for (const character of splitGraphemes(text)) {
    if (word && offset >= unbreakableUntil && canBreakBetween(before, character)) {
      words.push(word);
      word = "";
    }
    if (offset >= unbreakableUntil && character >= "0" && character <= "9")
      unbreakableUntil = findEndOfTime(text, offset);
    word += character;
    before = character;
    offset += character.length;
  }
  if (word) words.push(word);
  return words;
}
