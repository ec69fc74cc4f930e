import { clock } from "#engine/clock";
import { downloadQueue } from "#engine/download_queue";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";

/**
 * Loading counts as caused by a tap if it starts within this many seconds after the tap, or after something
 * else that the tap caused has loaded.
 */
const TAP_EFFECT_SECONDS = 0.3;
/** Seconds until the loading indicator (`waiting_sign`) is shown. */
const SIGN_DELAY_SECONDS = 0.7;

/**
 * Keeps track of what the player is waiting for, so that it loads first on a slow connection. If a tap caused
 * the wait and it takes long, a loading indicator is shown.
 */
class LoadingTracker {
  /** Shows or hides the loading indicator. Set by the code that draws it. */
  onLateChange: ((isLate: boolean) => void) | undefined = undefined;
  private readonly causedByTap = new Set<object>();
  private lastArrival = Number.NEGATIVE_INFINITY;

  /** Call this when something starts to load that the player will see, and `end` when it has loaded. */
  begin(loader: object) {
    downloadQueue.beginWait(loader);
    const causeTime = Math.max(touches.lastTap.time, this.lastArrival);
    if (clock.steady() - causeTime > TAP_EFFECT_SECONDS * 1000) return;
    this.causedByTap.add(loader);
    scheduler.unschedule(this, this.hideIndicator);
    if (!scheduler.isScheduled(this, this.showIndicator))
      scheduler.once(this, this.showIndicator, SIGN_DELAY_SECONDS);
  }

  end(loader: object) {
    downloadQueue.endWait(loader);
    if (!this.causedByTap.delete(loader)) return;
    this.lastArrival = clock.steady();
    // Wait before hiding the indicator, because the next request may follow immediately and it would flicker.
    if (this.causedByTap.size === 0) scheduler.once(this, this.hideIndicator, TAP_EFFECT_SECONDS);
  }

  private showIndicator() {
    if (this.causedByTap.size > 0) this.onLateChange?.(true);
  }

  private hideIndicator() {
    scheduler.unschedule(this, this.showIndicator);
    this.onLateChange?.(false);
  }
}

export const loadingTracker = new LoadingTracker();
