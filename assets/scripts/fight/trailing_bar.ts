import type { Node } from "#engine/node";
import type { ProgressBar } from "#engine/widgets/progress_bar";

/** A bar that shows for a moment how much it has lost, because a second bar behind it follows slowly. */
export class TrailingBar {
  /** Visible part of the second bar, as a share of the whole. */
  trail = 0;

  constructor(
    private readonly bar: ProgressBar,
    private readonly behind: Node,
  ) {}

  get value() {
    return this.bar.progress;
  }

  /**
   * Sets the value. By default, the second bar stays where it is, or moves along with a first bar that rises.
   */
  set(value: number, trail = Math.max(0, this.value + this.trail - value)) {
    this.bar.progress = value;
    this.trail = trail;
    this.updateTrail();
  }

  shrinkTrail(amount: number) {
    if (this.trail <= 0) return;
    this.trail = Math.max(0, this.trail - amount);
    this.updateTrail();
  }

  /** Adjusts the second bar to the length of the first one. */
  updateTrail() {
    this.behind.width = this.bar.totalLength * (this.value + this.trail);
  }
}
