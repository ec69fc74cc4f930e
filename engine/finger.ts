import { curtain } from "./curtain";
import type { Node } from "./node";
import { comesIntoSight, LONG_SEEN } from "./sight";
import type { Touch } from "./touch";

/** Milliseconds that a player needs to read what has appeared under their finger. */
const READING = 500;
/** A player who taps again within this many milliseconds hasn't looked at the effect of the last tap. */
const LOOK = 300;
/** Taps closer together than this, in design units, are meant for the same spot. */
const REACH = 80;

/**
 * Recognizes taps that come before the player can have read what they hit. Someone who keeps tapping in one
 * spot means what was there before, so buttons with a price check here first.
 */
class Finger {
  /** The node under the last tap that had an effect. */
  private tapped: Node | undefined = undefined;
  /** Position of that tap. */
  private x = Number.POSITIVE_INFINITY;
  private y = 0;
  /** When a tap on that node got a different effect; `LONG_SEEN` if the effect is still the same. */
  private change = LONG_SEEN;
  /** Until this time the player is tapping quickly, and hasn't read the change. */
  private drumsUntil = 0;

  /** Whether a tap came too early to be meant for the node. */
  isTooEarlyFor(node: Node, { x, y, time }: Touch) {
    if (Math.hypot(x - this.x, y - this.y) >= REACH) return false;
    const readAt = node === this.tapped ? this.changeReadAt : this.cameUpAt(node) + READING;
    return time < readAt;
  }

  taps(node: Node | undefined, x: number, y: number) {
    this.tapped = node;
    this.x = x;
    this.y = y;
    this.change = LONG_SEEN;
    this.drumsUntil = 0;
  }

  /** Notes a tap that was ignored. A player who taps quickly doesn't read. */
  tapsInVain({ time }: Touch) {
    if (time < this.changeReadAt) this.drumsUntil = time + LOOK;
  }

  /** Notes that the touch was a drag, not a tap. The next tap is meant for what it hits, wherever that is. */
  leaves() {
    this.x = Number.POSITIVE_INFINITY;
  }

  /** Notes that a tap on the node has a different effect from now on. */
  findsChanged(node: Node) {
    if (node === this.tapped) this.change = comesIntoSight();
  }

  private get changeReadAt() {
    return Math.max(this.change.at + READING, this.drumsUntil);
  }

  /**
   * When the node became visible: by itself, with the screen, or because the node tapped above it was hidden.
   */
  private cameUpAt(node: Node) {
    const { tapped } = this;
    const uncoveredAt = tapped && !tapped.activeInHierarchy ? tapped.turned.at : LONG_SEEN.at;
    return Math.max(node.turned.at, curtain.raised.at, uncoveredAt);
  }
}

export const finger = new Finger();
