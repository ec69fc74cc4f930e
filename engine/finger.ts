import { clock } from "./clock";
import { curtain } from "./curtain";
import type { Node } from "./node";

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
  /** When the player will have read what the tapped node does now; 0 while it does the same as when he tapped it. */
  private changeReadAt = 0;

  /** Whether a tap there comes too early to mean the node. */
  isTooEarlyFor(node: Node, x: number, y: number) {
    if (Math.hypot(x - this.x, y - this.y) >= REACH) return false;
    const readAt = node === this.tapped ? this.changeReadAt : this.cameUpAt(node) + READING;
    return clock.steady() < readAt;
  }

  taps(node: Node | undefined, x: number, y: number) {
    this.tapped = node;
    this.x = x;
    this.y = y;
    this.changeReadAt = 0;
  }

  /** Nobody reads while he drums: as long as he does, a changed node stays unread. */
  tapsInVain() {
    const now = clock.steady();
    if (now < this.changeReadAt) this.changeReadAt = Math.max(this.changeReadAt, now + LOOK);
  }

  /** It was no tap but a drag. So the next tap means what it hits, wherever that is. */
  leaves() {
    this.x = Number.POSITIVE_INFINITY;
  }

  /** From now on a tap on the node does something else. */
  findsChanged(node: Node) {
    if (node === this.tapped) this.changeReadAt = clock.steady() + READING;
  }

  /** When the node could first be seen: it was shown, the whole picture was, or what was tapped over it has gone. */
  private cameUpAt(node: Node) {
    const { tapped } = this;
    const uncoveredAt = tapped && !tapped.activeInHierarchy ? tapped.changedAt : Number.NEGATIVE_INFINITY;
    return Math.max(node.changedAt, curtain.raisedAt, uncoveredAt);
  }
}

export const finger = new Finger();
