import { Skeleton } from "#engine/widgets/skeleton";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

declare module "#engine/widgets/skeleton" {
  interface Skeleton {
    /** False freezes the animation. */
    _updateLogic$?: boolean;
    /** @internal Seconds since the last step of the animation. */
    _carried$?: number;
    updateFrameRate$(): number;
    updateLogic$(): boolean;
  }
}

const { advance } = Skeleton.prototype;

/** Updates animated figures less often than every frame, because redrawing them is expensive. */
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
      // Add the path, because the message alone doesn't say which figure failed.
      if (error instanceof Error && !error.message.includes("【"))
        error.message = `【${this.path}】 ${error.message}`;
      throw error;
    }
  },
});
