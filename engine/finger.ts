import { curtain } from "./curtain";
import type { Node } from "./node";
import { comesIntoSight, LONG_SEEN } from "./sight";
import type { Touch } from "./touch";

/** Milliseconds until somebody has read what is new under his finger. */
const READING = 500;
/** Milliseconds between two taps of somebody who looks at what the first one has done. */
const LOOK = 300;
/** Taps closer together than this are meant for the same place. */
const REACH = 80;

/**
 * Knows what the player can't have read yet. Whoever goes on tapping in one place means what he has seen there: buttons
 * that cost something ask here whether that is still them.
 */
class Finger {
  /** What the last tap hit, and where. One that had no effect doesn't count. */
  private tapped: Node | undefined = undefined;
  private x = Number.POSITIVE_INFINITY;
  private y = 0;
  /** What the tapped node does now; long seen while it does the same as when he tapped it. */
  private change = LONG_SEEN;
  /** As long as he drums, the change stays unread. */
  private drumsUntil = 0;

  /** Whether a tap came too early to mean the node. */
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

  /** Nobody reads while he drums. */
  tapsInVain({ time }: Touch) {
    if (time < this.changeReadAt) this.drumsUntil = time + LOOK;
  }

  /** It was no tap but a drag. So the next tap means what it hits, wherever that is. */
  leaves() {
    this.x = Number.POSITIVE_INFINITY;
  }

  /** From now on a tap on the node does something else. */
  findsChanged(node: Node) {
    if (node === this.tapped) this.change = comesIntoSight();
  }

  private get changeReadAt() {
    return Math.max(this.change.at + READING, this.drumsUntil);
  }

  /** When the node could first be seen: it was shown, the whole picture was, or what was tapped over it has gone. */
  private cameUpAt(node: Node) {
    const { tapped } = this;
    const uncoveredAt = tapped && !tapped.activeInHierarchy ? tapped.turned.at : LONG_SEEN.at;
    return Math.max(node.turned.at, curtain.raised.at, uncoveredAt);
  }
}

export const finger = new Finger();
