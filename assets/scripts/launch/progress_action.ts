import { Component, component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { ProgressBar } from "#engine/widgets/progress_bar";

/** Progress bar of the launch and login scenes, which moves smoothly to each new value. */
@component("progress_action")
export class ProgressAction extends Component {
  static override readonly values = ["probar", "totalLength", "effectNode"];

  probar: ProgressBar | undefined = undefined;
  /** Length of the full bar. */
  totalLength = 0;
  /** Node that moves with the end of the bar. */
  effectNode: Node | undefined = undefined;

  override onLoad() {
    if (!this.probar) return;
    if (this.totalLength > 0) this.probar.totalLength = this.totalLength;
    this.probar.head = this.effectNode;
  }

  get progress() {
    return this.probar?.progress ?? 0;
  }

  set progress(value: number) {
    if (this.probar) this.probar.progress = value;
  }

  /**
   * Moves the bar to a value within this many seconds. 1 or more fills it. `onStep` is called with each new
   * value.
   */
  setProgressTo(target: number, seconds = 0, onStep?: (progress: number) => void) {
    tweens.stopTarget(this);
    const progress = Math.min(1, target);
    const reportProgress = () => onStep?.(this.progress);
    if (seconds > 0) {
      tween<ProgressAction>(this).to(seconds, { progress }, { onUpdate: reportProgress }).start();
      return;
    }
    this.progress = progress;
    reportProgress();
  }
}
