import type { Node } from "#engine/node";
import type { ProgressBar } from "#engine/widgets/progress_bar";

/** A bar that shows for a moment how much it lost: a second one behind it follows slowly. */
export class TrailingBar {
  /** What still shows behind the value, as a share of the whole. */
  trail = 0;

  constructor(
    private readonly bar: ProgressBar,
    private readonly behind: Node,
  ) {}

  get value() {
    return this.bar.progress;
  }

  /** Unless told otherwise, the second bar stays where it is, or comes along with one that rises. */
  set(value: number, trail = Math.max(0, this.value + this.trail - value)) {
    this.bar.progress = value;
    this.trail = trail;
    this.place();
  }

  fall(amount: number) {
    if (this.trail <= 0) return;
    this.trail = Math.max(0, this.trail - amount);
    this.place();
  }

  /** Brings the second bar in line with the length of the first. */
  place() {
    this.behind.width = this.bar.totalLength * (this.value + this.trail);
  }
}
