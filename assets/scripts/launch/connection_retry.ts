import { clock } from "#engine/clock";
import { Timeout } from "./timeout";

/** Seconds before each attempt. If the last one fails, the player is asked whether to reconnect. */
const DELAYS_SECONDS = [0, 1, 3, 6];
/** Seconds between further attempts while the player is asked whether to reconnect. */
const LATE_RETRY_SECONDS = 30;
/** After this many milliseconds without an attempt, the attempt counter is reset. */
const RESET_AFTER_MS = 30_000;

/**
 * Limits the attempts to restore a connection, so that a server that refuses everyone isn't flooded with
 * requests.
 */
export class ConnectionRetry {
  private readonly delay = new Timeout();
  private attempts = 0;
  private lastAttemptTime = Number.NEGATIVE_INFINITY;

  /**
   * Runs the action after a delay, and returns the delay in seconds. After too many attempts it returns
   * undefined, and the action never runs.
   */
  schedule(action: () => void): number | undefined {
    const now = clock.steady();
    if (now - this.lastAttemptTime > RESET_AFTER_MS) this.attempts = 0;
    this.lastAttemptTime = now;
    const seconds = DELAYS_SECONDS[this.attempts++];
    if (seconds === 0) action();
    else if (seconds !== undefined) this.delay.start(seconds, action);
    return seconds;
  }

  /**
   * Runs the action after `LATE_RETRY_SECONDS`, while the player is asked whether to reconnect. They may be
   * away for hours, although the network returns in a moment.
   */
  scheduleLateRetry(action: () => void) {
    this.delay.start(LATE_RETRY_SECONDS, () => {
      this.lastAttemptTime = clock.steady();
      action();
    });
  }

  /** Resets the attempt counter, because the player has asked for another attempt. */
  resetAttempts() {
    this.attempts = 0;
  }

  cancel() {
    this.delay.cancel();
  }
}
