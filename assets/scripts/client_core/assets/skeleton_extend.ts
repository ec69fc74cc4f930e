import { Skeleton } from "#engine/widgets/skeleton";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

declare module "#engine/widgets/skeleton" {
  interface Skeleton {
    /** False stops the figure's time. */
    _updateLogic$?: boolean;
    /** @internal Seconds that passed since its last step. */
    _carried$?: number;
    updateFrameRate$(): number;
    updateLogic$(): boolean;
  }
}

const { advance } = Skeleton.prototype;

/** Figures take fewer and longer steps than there are frames: drawing them anew is what costs. */
Object.assign(Skeleton.prototype, {
  updateFrameRate$() {
    return SystemInfo.spineCustomInterval;
  },

  updateLogic$(this: Skeleton) {
    return this._updateLogic$ !== false;
  },

  update(this: Skeleton, seconds: number) {
    const interval = this.updateFrameRate$();
    if (!this.updateLogic$() || this.paused || interval <= 0) return;
    let step = seconds;
    if (seconds < interval) {
      const carried = (this._carried$ ?? 0) + seconds;
      const isDue = carried >= interval;
      this._carried$ = isDue ? carried - interval : carried;
      if (!isDue) return;
      step = interval;
    }
    this.advance(step * this.speed);
  },

  advance(this: Skeleton, seconds: number) {
    try {
      advance.call(this, seconds);
    } catch (error) {
      // Without the path nobody finds the figure.
      if (error instanceof Error && !error.message.includes("【"))
        error.message = `【${this.path}】 ${error.message}`;
      throw error;
    }
  },
});
