import { Component, component } from "../component";
import type { Node } from "../node";
import type { Sprite } from "./sprite";

/**
 * Shows a share from 0 to 1 on its bar. An image in "filled" mode shows that part of itself, any other one is
 * shortened. The bar's anchor stays in place, and so determines the direction.
 */
@component("ProgressBar")
export class ProgressBar extends Component {
  static override readonly values = ["bar", "head", "upright", "totalLength", "progress"];

  /** A node that moves with the end of the bar. It can be a child of the bar or lie beside it. */
  head: Node | undefined = undefined;
  upright = false;
  private _bar: Sprite | undefined = undefined;
  private _totalLength = 0;
  private _progress = 0;

  get progress() {
    return this._progress;
  }

  set progress(value: number) {
    // Show an empty bar for NaN, which is a share of 0 out of 0.
    const clamped = Math.max(0, Math.min(1, value || 0));
    if (clamped === this._progress) return;
    this._progress = clamped;
    this.updateBar();
  }

  /** Length of the full bar. */
  get totalLength() {
    return this._totalLength;
  }

  set totalLength(value: number) {
    this._totalLength = value;
    this.updateBar();
  }

  get bar() {
    return this._bar;
  }

  /** Image of the bar. Its initial length counts as full, unless `totalLength` is set. */
  set bar(value: Sprite | undefined) {
    this._bar = value;
    if (value && this._totalLength === 0)
      this._totalLength = this.upright ? value.node.height : value.node.width;
    this.updateBar();
  }

  override onLoad() {
    this.updateBar();
  }

  private updateBar() {
    if (!this._bar) return;
    const length = this._totalLength * this._progress;
    const { node: bar, mode } = this._bar;
    const isFilled = mode === "filled";
    if (isFilled) this._bar.fillRange = this._progress;
    else if (this.upright) bar.height = length;
    else bar.width = length;
    if (!this.head) return;
    const anchor = this.upright ? bar.anchorY : bar.anchorX;
    const backwards = !isFilled && anchor > 0.5;
    const end = backwards ? -anchor * length : length - anchor * (isFilled ? this._totalLength : length);
    this.moveHead(this.head, bar, end);
  }

  private moveHead(head: Node, bar: Node, end: number) {
    const isInside = head.parent === bar;
    if (this.upright) head.y = isInside ? end : bar.y + end * bar.scaleY;
    else head.x = isInside ? end : bar.x + end * bar.scaleX;
  }
}
