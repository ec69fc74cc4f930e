import type { Color } from "../color";
import { component } from "../component";
import { getFrame, type SpriteFrame } from "../sprite_frame";
import { Visual } from "../visual";

/** "sliced" keeps the borders of the frame, "tiled" repeats it, "filled" shows a part of it. */
export type SpriteMode = "simple" | "sliced" | "tiled" | "filled";
export type FillKind = "horizontal" | "vertical" | "radial";

/** An image. It is stretched to the size of its node, unless `takesFrameSize` is set. */
@component("Sprite")
export class Sprite extends Visual {
  static override readonly values = [
    "mode",
    "frame",
    "color",
    "gray",
    "takesFrameSize",
    "fillKind",
    "fillStart",
    "fillRange",
  ];

  readonly kind = "sprite";
  private _frame: SpriteFrame | undefined = undefined;
  private _mode: SpriteMode = "simple";
  private _color: Color = "#ffffff";
  private _gray = false;
  private _takesFrameSize = false;
  private _fillKind: FillKind = "horizontal";
  private _fillStart = 0;
  private _fillRange = 1;

  get frame(): SpriteFrame | undefined {
    return this._frame;
  }

  /** The image. Also accepts a path. */
  set frame(value: SpriteFrame | string | undefined) {
    const frame = typeof value === "string" ? getFrame(value) : value;
    if (frame === this._frame) return;
    this._frame = frame;
    this.fit();
    this.redraw();
  }

  /** Whether the node takes the size of each new frame. */
  get takesFrameSize() {
    return this._takesFrameSize;
  }

  set takesFrameSize(value: boolean) {
    this._takesFrameSize = value;
    this.fit();
  }

  get mode() {
    return this._mode;
  }

  set mode(value: SpriteMode) {
    this._mode = value;
    this.redraw();
  }

  /** Tint, including its alpha. */
  get color() {
    return this._color;
  }

  set color(value: Color) {
    if (value === this._color) return;
    this._color = value;
    this.redraw();
  }

  get gray() {
    return this._gray;
  }

  set gray(value: boolean) {
    if (value === this._gray) return;
    this._gray = value;
    this.redraw();
  }

  get fillKind() {
    return this._fillKind;
  }

  set fillKind(value: FillKind) {
    this._fillKind = value;
    this.redraw();
  }

  /**
   * Where the visible part begins, from 0 to 1: from the left, from the bottom, or counterclockwise from the
   * right.
   */
  get fillStart() {
    return this._fillStart;
  }

  set fillStart(value: number) {
    this._fillStart = value;
    this.redraw();
  }

  /** Share that is shown, from 0 to 1. Below 0, it is filled in the other direction. */
  get fillRange() {
    return this._fillRange;
  }

  set fillRange(value: number) {
    const clamped = Math.max(-1, Math.min(1, value));
    if (clamped === this._fillRange) return;
    this._fillRange = clamped;
    this.redraw();
  }

  override onLoad() {
    this.fit();
  }

  private fit() {
    if (this._takesFrameSize && this._frame && this.node)
      this.node.setSize(this._frame.boxWidth, this._frame.boxHeight);
  }
}
