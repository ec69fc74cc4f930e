import { getFrame } from "../sprite_frame";
import { canBreakBetween, measureTextWidth, splitWords } from "../text_layout";
import { type TextStyle, textStyle } from "./label";
import type { RichImage, RichPiece } from "./rich_markup";

/** A `RichPiece`, or the part of it that is on one line. */
export interface RichPart {
  piece: RichPiece;
  style: TextStyle;
  text: string;
  /** Distance from the start of the line. */
  x: number;
  width: number;
  height: number;
}

export interface RichLine {
  parts: RichPart[];
  width: number;
  height: number;
  /** Font size of the line's largest letters. */
  size: number;
}

/** Breaks pieces of different styles into lines. A line height of 0 adapts to the letters. */
export function layOutRichText(
  pieces: RichPiece[],
  base: TextStyle,
  maxWidth: number,
  lineHeight: number,
): RichLine[] {
  const flow = new LineBreaker(maxWidth, base.size, lineHeight);
  for (const piece of pieces) {
    const style = getStyle(piece, base);
    if (piece.image) flow.addImage(piece, style);
    else flow.addText(piece, style);
  }
  return flow.finish();
}

function getStyle({ look }: RichPiece, base: TextStyle): TextStyle {
  const { color, size, outline, outlineWidth, bold } = look;
  const changes: Partial<TextStyle> = {};
  if (color) changes.color = color;
  if (size) changes.size = size;
  if (bold) changes.weight = 700;
  if (outline) Object.assign(changes, { outline, outlineWidth });
  return textStyle(changes, base);
}

function measureWidth(text: string, { size, weight, spacing }: TextStyle) {
  return measureTextWidth(text, { fontSize: size, weight, spacing });
}

/** Collects a word, whose style may change in the middle, and puts it on the line where it fits. */
class LineBreaker {
  private readonly lines: RichLine[] = [];
  private line: RichPart[] = [];
  private lineWidth = 0;
  private word: RichPart[] = [];
  private hasWrapped = false;

  constructor(
    private readonly maxWidth: number,
    private readonly size: number,
    private readonly lineHeight: number,
  ) {}

  addText(piece: RichPiece, style: TextStyle) {
    for (const [row, text] of piece.text.split("\n").entries()) {
      if (row > 0) {
        this.endWord();
        this.endLine();
      }
      for (const word of splitWords(text)) this.addWord(piece, style, word);
    }
  }

  addImage(piece: RichPiece, style: TextStyle) {
    const { path, width, height } = piece.image as RichImage;
    const frame = getFrame(path);
    // Keep the image's proportions if only one side is given.
    const scale = width ? width / frame.width : height ? height / frame.height : 1;
    this.endWord();
    this.word.push({
      piece,
      style,
      text: "",
      x: 0,
      width: width ?? frame.width * scale,
      height: height ?? frame.height * scale,
    });
    this.endWord();
  }

  finish() {
    this.endWord();
    this.endLine();
    return this.lines;
  }

  /** Adds a word. It continues the previous piece's word if no line may break between them. */
  private addWord(piece: RichPiece, style: TextStyle, text: string) {
    const before = [...(this.word.at(-1)?.text ?? "")].at(-1);
    if (before && canBreakBetween(before, [...text][0])) this.endWord();
    this.word.push(this.createPart(piece, style, text));
  }

  private createPart(piece: RichPiece, style: TextStyle, text: string): RichPart {
    return {
      piece,
      style,
      text,
      x: 0,
      width: measureWidth(text, style),
      height: this.lineHeight || style.size * 1.25,
    };
  }

  private endWord() {
    const { word, maxWidth } = this;
    this.word = [];
    const lastPart = word.at(-1);
    if (!lastPart) return;
    const trailingWidth =
      lastPart.width -
      (lastPart.text ? measureWidth(lastPart.text.trimEnd(), lastPart.style) : lastPart.width);
    const width = word.reduce((sum, part) => sum + part.width, -trailingWidth);
    if (this.lineWidth > 0 && this.lineWidth + width > maxWidth) this.endLine(true);
    // Drop spaces at the start of a line that continues the previous one.
    if (width === 0 && this.lineWidth === 0 && this.hasWrapped) return;
    if (width <= maxWidth || lastPart.piece.image) for (const part of word) this.put(part);
    else for (const part of word) this.putLetters(part);
  }

  /** Splits a word that is longer than a line. */
  private putLetters({ piece, style, text }: RichPart) {
    for (const letter of text) {
      const part = this.createPart(piece, style, letter);
      if (this.lineWidth > 0 && this.lineWidth + part.width > this.maxWidth) this.endLine(true);
      this.put(part);
    }
  }

  private put(part: RichPart) {
    const before = this.line.at(-1);
    if (before?.piece === part.piece) {
      before.text += part.text;
      before.width += part.width;
    } else this.line.push({ ...part, x: this.lineWidth });
    this.lineWidth += part.width;
  }

  private endLine(isWrapped = false) {
    const parts = this.line;
    const lastPart = parts.at(-1);
    if (lastPart?.text) {
      lastPart.text = lastPart.text.trimEnd();
      lastPart.width = measureWidth(lastPart.text, lastPart.style);
    }
    const sizes = parts.map((part) => part.style.size);
    this.lines.push({
      parts,
      width: lastPart ? lastPart.x + lastPart.width : 0,
      height: Math.max(
        ...parts.map((part) => part.height),
        parts.length ? 0 : this.lineHeight || this.size * 1.25,
      ),
      size: Math.max(...sizes, parts.length ? 0 : this.size),
    });
    this.line = [];
    this.lineWidth = 0;
    this.hasWrapped = isWrapped;
  }
}
