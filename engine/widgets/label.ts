import type { Color } from "../color";
import { component } from "../component";
import { breakLines, measureTextWidth, splitWords, type TextLine, type TextMeasure } from "../text_layout";
import { TranslatedText, translator } from "../translator";
import { Visual } from "../visual";

/**
 * "none": the node takes the size of the text. "clamp": lines beyond the box are cut off.
 * "shrink": the letters get smaller until the text fits. "grow": the box gets as high as the text.
 */
export type Overflow = "none" | "clamp" | "shrink" | "grow";
export type AlignX = "left" | "center" | "right";
export type AlignY = "top" | "middle" | "bottom";

/**
 * Style of a text. `textStyle` returns the same object for equal styles, so that setting the style that a
 * label already has changes nothing.
 */
export interface TextStyle {
  size: number;
  color: Color;
  /** 600 or 700. */
  weight: number;
  /** Extra space between letters, as a share of the font size. */
  spacing: number;
  outline?: Color;
  outlineWidth?: number;
  /** Distance below the letters at which the outline is repeated, as a share of the font size. */
  lip?: number;
}

const DEFAULT_STYLE: TextStyle = { size: 26, color: "#7a472a", weight: 600, spacing: 0 };
const stylesByKey = new Map<string, TextStyle>();

/** Returns the shared object for a style. */
export function textStyle(values: Partial<TextStyle>, base: TextStyle = DEFAULT_STYLE): TextStyle {
  const style = { ...base, ...values };
  const key = JSON.stringify([
    style.size,
    style.color,
    style.weight,
    style.spacing,
    style.outline,
    style.outlineWidth,
    style.lip,
  ]);
  const cached = stylesByKey.get(key);
  if (cached) return cached;
  stylesByKey.set(key, style);
  return style;
}

/** Letters below this size are hard to read on a phone, so "shrink" uses all available space first. */
const MIN_READABLE_SIZE = 20;
/**
 * Maximum width of a text with `overhangs`, relative to its box. Only used once the letters have shrunk to
 * `MIN_READABLE_SIZE`.
 */
const MAX_OVERHANG = 1.12;
/** Minimum size of letters with "shrink", as a share of their intended size. */
const MIN_SCALE = 0.4;

@component("Label")
export class Label extends Visual {
  // Copy `wording`, the text before its translation. It must come after `notI18n$`, which says whether to
  // translate it.
  static override readonly values = [
    "notI18n$",
    "style",
    "alignX",
    "alignY",
    "overflow",
    "overhangs",
    "lineHeight",
    "wording",
  ];

  readonly kind = "label";
  /**
   * Whether the text may extend a little beyond its box before it shrinks so far that it is hard to read. For
   * texts that have no frame around them.
   */
  overhangs = false;
  /** Whether the text is drawn unchanged, without translating it. */
  notI18n$ = false;
  private readonly content = new TranslatedText();
  private _style = DEFAULT_STYLE;
  private _alignX: AlignX = "center";
  private _alignY: AlignY = "middle";
  private _overflow: Overflow = "none";
  private _lineHeight = 0;
  private needsLayout = true;
  private _lines: TextLine[] = [];
  private _fitScale = 1;

  /** The text as it is drawn. Setting it translates it first, unless `notI18n$` is set. */
  get text(): string {
    return this.content.drawnText;
  }

  set text(value: string | number) {
    if (this.content.set(value, this.notI18n$)) this.requestLayout();
  }

  /** The text as it was set, before its translation. */
  get wording(): string {
    return this.content.wording;
  }

  set wording(value: string | number) {
    this.text = value;
  }

  /** Updates the translation, because the language may have changed since the text was set. */
  translateAgain() {
    this.text = this.wording;
  }

  get style() {
    return this._style;
  }

  set style(value: TextStyle) {
    if (value === this._style) return;
    this._style = value;
    this.requestLayout();
  }

  get color() {
    return this._style.color;
  }

  set color(color: Color) {
    if (color !== this._style.color) this.style = textStyle({ color }, this._style);
  }

  get fontSize() {
    return this._style.size;
  }

  set fontSize(size: number) {
    if (size !== this._style.size) this.style = textStyle({ size }, this._style);
  }

  get alignX() {
    return this._alignX;
  }

  set alignX(value: AlignX) {
    this._alignX = value;
    this.redraw();
  }

  get alignY() {
    return this._alignY;
  }

  set alignY(value: AlignY) {
    this._alignY = value;
    this.redraw();
  }

  get overflow() {
    return this._overflow;
  }

  set overflow(value: Overflow) {
    this._overflow = value;
    this.requestLayout();
  }

  /** 0 stands for 1.25 times the font size. */
  get lineHeight() {
    return this._lineHeight || this._style.size * 1.25;
  }

  set lineHeight(value: number) {
    this._lineHeight = value;
    this.requestLayout();
  }

  /** The lines as they are drawn. */
  get lines(): readonly TextLine[] {
    this.measure();
    return this._lines;
  }

  /** Factor by which "shrink" has scaled the letters; 1 for no change. */
  get fitScale() {
    this.measure();
    return this._fitScale;
  }

  /** Lays the text out now, so that the node's size can be read in the same frame. */
  measure() {
    if (!this.needsLayout || !this.node) return;
    this.needsLayout = false;
    const { width, height } = this.node;
    this._fitScale = 1;
    if (this._overflow === "shrink") {
      this.shrink(width, height);
    } else if (this._overflow === "none") {
      this._lines = breakLines(this.text, this.getMeasure(1));
      this.node.setSize(Math.max(0, ...this._lines.map((line) => line.width)), this.getBlockHeight(1));
    } else {
      this._lines = breakLines(this.text, this.getMeasure(1), width);
      if (this._overflow === "grow") this.node.setSize(width, this.getBlockHeight(1));
      else this.cutLines(height);
    }
    // Reset this again, because setting the node's size has requested another layout.
    this.needsLayout = false;
  }

  override onLoad() {
    this.translateAgain();
    this.node.on("size-changed", this.onResized, this);
    this.measure();
    translator.onTextLoaded(this);
  }

  override onDestroy() {
    translator.onTextDestroyed(this);
    this.node.off("size-changed", this.onResized, this);
  }

  private onResized() {
    if (this._overflow !== "none") this.needsLayout = true;
    this.redraw();
  }

  private requestLayout() {
    this.needsLayout = true;
    this.redraw();
    // Lay the text out now if it sizes its node, because other nodes read that size.
    if (this._isLoaded && (this._overflow === "none" || this._overflow === "grow")) this.measure();
  }

  private getMeasure(factor: number): TextMeasure {
    const { size, weight, spacing } = this._style;
    return { fontSize: size * factor, weight, spacing };
  }

  private getBlockHeight(factor: number) {
    return this._lines.length * this.lineHeight * factor;
  }

  private cutLines(height: number) {
    // Keep a last line of which at least 70% fits.
    const maxLines = Math.max(1, Math.floor(height / this.lineHeight + 0.3));
    this._lines.length = Math.min(this._lines.length, maxLines);
  }

  /**
   * Shrinks letters as far as they stay readable, then lets a text with `overhangs` extend beyond its box,
   * then shrinks further. Words stay whole if possible.
   */
  private shrink(width: number, height: number) {
    const readableScale = Math.min(1, MIN_READABLE_SIZE / this._style.size);
    const maxWidth = this.overhangs ? width * MAX_OVERHANG : width;
    const wordWidth = this.measureLongestWord();
    const isFitted =
      this.shrinkTo(readableScale, width, height, wordWidth) ||
      this.shrinkTo(readableScale, maxWidth, height, wordWidth) ||
      this.shrinkTo(MIN_SCALE, maxWidth, height, wordWidth);
    if (isFitted) return;
    this._fitScale = 1;
    this.shrinkTo(MIN_SCALE, width, height, 0);
  }

  /**
   * Shrinks letters to `minScale` at most. Returns whether everything fits without splitting the longest
   * word.
   */
  private shrinkTo(minScale: number, width: number, height: number, wordWidth: number) {
    for (;;) {
      this._lines = breakLines(this.text, this.getMeasure(this._fitScale), width);
      if (wordWidth * this._fitScale <= width && this.getBlockHeight(this._fitScale) <= height + 1)
        return true;
      if (this._fitScale <= minScale) return false;
      this._fitScale = Math.max(minScale, this._fitScale - 0.05);
    }
  }

  private measureLongestWord() {
    const words = this.text.split("\n").flatMap(splitWords);
    return Math.max(0, ...words.map((word) => measureTextWidth(word.trimEnd(), this.getMeasure(1))));
  }
}
