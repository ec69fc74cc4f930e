import { clock } from "#engine/clock";
import { Timeout } from "./timeout";

/** Seconds before each attempt. */
const DELAYS_SECONDS = [0, 1, 3, 6];
/** Seconds before each further attempt, while the player doesn't answer the question. */
const LATE_RETRY_SECONDS = 30;
/** After this many milliseconds without an attempt, the attempt counter is reset. */
const RESET_AFTER_MS = 30_000;

/**
 * Limits the attempts to restore a connection, so that a server that refuses everyone isn't flooded with
 * requests.
 */
export class ConnectionRetry {
  private readonly pause = new Timeout();
  private tries = 0;
  private lastTry = Number.NEGATIVE_INFINITY;

  /**
   * Runs the action after a pause, and returns the length of the pause in seconds. After too many attempts it
   * returns undefined, and the action never runs.
   */
  again(action: () => void): number | undefined {
    const now = clock.steady();
    if (now - this.lastTry > RESET_AFTER_MS) this.tries = 0;
    this.lastTry = now;
    const seconds = DELAYS_SECONDS[this.tries++];
    if (seconds === 0) action();
    else if (seconds !== undefined) this.pause.start(seconds, action);
    return seconds;
  }

  /**
   * Retries without the player's answer, because they may be away for hours while the network returns in a
   * moment.
   */
  tryLater(action: () => void) {
    this.pause.start(LATE_RETRY_SECONDS, () => {
      this.lastTry = clock.steady();
      action();
    });
  }

  /** Resets the attempt counter, because the player has asked for another attempt. */
  reset() {
    this.tries = 0;
  }

  cancel() {
    this.pause.cancel();
  }
}
