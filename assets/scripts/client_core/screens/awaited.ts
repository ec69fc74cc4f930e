import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { traffic } from "#engine/traffic";

/**
 * Loading counts as caused by a tap if it starts within this many seconds after the tap, or after something
 * else that the tap caused has loaded.
 */
const ECHO = 0.3;
/** Seconds until the waiting sign is shown. */
const PATIENCE = 0.7;

/**
 * Keeps track of what the player is waiting for. On a slow connection, this loads first. If it was caused by
 * a tap and takes long, a waiting sign is shown.
 */
class Awaited {
  /** Shows or hides the waiting sign. Set by the code that draws it. */
  onLate: ((isLate: boolean) => void) | undefined = undefined;
  private readonly tapped = new Set<object>();
  private lastArrival = Number.NEGATIVE_INFINITY;

  /** Call this when something starts to load that the player will see, and `end` when it has loaded. */
  expect(by: object) {
    traffic.expect(by);
    const cause = Math.max(touches.lastTap.time, this.lastArrival);
    if (clock.steady() - cause > ECHO * 1000) return;
    this.tapped.add(by);
    scheduler.unschedule(this, this.rest);
    if (!scheduler.isScheduled(this, this.tell)) scheduler.once(this, this.tell, PATIENCE);
  }

  end(by: object) {
    traffic.end(by);
    if (!this.tapped.delete(by)) return;
    this.lastArrival = clock.steady();
    // Wait before hiding the sign, because the next request may follow immediately and the sign would
    // flicker.
    if (this.tapped.size === 0) scheduler.once(this, this.rest, ECHO);
  }

  private tell() {
    if (this.tapped.size > 0) this.onLate?.(true);
  }

  private rest() {
    scheduler.unschedule(this, this.tell);
    this.onLate?.(false);
  }
}

export const awaited = new Awaited();
