import { clock } from "#engine/clock";
import { Timeout } from "./timeout";

/** Seconds before each new try. */
const PAUSES = [0, 1, 3, 6];
/** Seconds before each one after those, when it is up to the player and he is not there. */
const LATER = 30;
/** After so many milliseconds without trouble they count from the first one again. */
const CALM = 30_000;

/** Spaces the tries to get a connection back: a server that refuses everybody must not be asked without end. */
export class ConnectionRetry {
  private readonly pause = new Timeout();
  private tries = 0;
  private lastTry = Number.NEGATIVE_INFINITY;

  /** Tells after how many seconds the action runs; nothing when there were too many tries, and it never will. */
  again(action: () => void): number | undefined {
    const now = clock.steady();
    if (now - this.lastTry > CALM) this.tries = 0;
    this.lastTry = now;
    const seconds = PAUSES[this.tries++];
    if (seconds === 0) action();
    else if (seconds !== undefined) this.pause.start(seconds, action);
    return seconds;
  }

  /** Nobody may be there to answer for hours, and the network back in a moment. */
  tryLater(action: () => void) {
    this.pause.start(LATER, () => {
      this.lastTry = clock.steady();
      action();
    });
  }

  /** The player wants it: all pauses count anew. */
  forgive() {
    this.tries = 0;
  }

  cancel() {
    this.pause.cancel();
  }
}
