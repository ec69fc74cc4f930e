import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { traffic } from "#engine/traffic";

/** Seconds after a tap, or after something that it brought, in which all that begins comes of it, too. */
const ECHO = 0.3;
/** Seconds; what is there sooner needs no sign. */
const PATIENCE = 0.7;

/**
 * What the player waits for. A narrow line brings it before all else. Where it comes of a tap and takes a while, he is
 * told.
 */
class Awaited {
  /** Told whether to show a sign; given by whoever draws it. */
  onLate: ((isLate: boolean) => void) | undefined = undefined;
  private readonly tapped = new Set<object>();
  private lastArrival = Number.NEGATIVE_INFINITY;

  /** Something begins that the player will see; whoever says so also tells its `end`. */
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
    // The next thing may follow at once, and a sign that comes and goes looks like a fault.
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
