import { clock } from "./clock";
import { curtain } from "./curtain";
import type { Node } from "./node";

/** Milliseconds until somebody has read what has come up under his finger. */
const READING = 500;
/** Milliseconds that he leaves between two taps if he looks at what the first one has done. */
const LOOK = 300;
/** Taps closer together than this are meant for the same place. */
const REACH = 80;

/** Remembers the last tap. So it knows whether the next one can mean what it hits, or means what lay there before. */
class Finger {
  private tapped: Node | undefined = undefined;
  private x = Number.POSITIVE_INFINITY;
  private y = 0;
  /** Until then a tap on the same node means what that did before. */
  private renewedUntil = 0;

  taps(node: Node | undefined, x: number, y: number) {
    this.tapped = node;
    this.x = x;
    this.y = y;
    this.renewedUntil = 0;
  }

  /** A tap had no effect. Whoever goes on without a look doesn't see either that the tapped node has changed. */
  tapsInVain() {
    const now = clock.steady();
    if (now < this.renewedUntil) this.renewedUntil = Math.max(this.renewedUntil, now + LOOK);
  }

  /** The next tap means what it hits, wherever that is. */
  leaves() {
    this.x = Number.POSITIVE_INFINITY;
  }

  /** The node does something else from now on. */
  renews(node: Node) {
    if (node === this.tapped) this.renewedUntil = clock.steady() + READING;
  }

  /** Whether a tap there comes too early to mean the node. */
  isSurprisedBy(node: Node, x: number, y: number) {
    if (Math.hypot(x - this.x, y - this.y) >= REACH) return false;
    const now = clock.steady();
    return node === this.tapped ? now < this.renewedUntil : now < this.cameUpAt(node) + READING;
  }

  /** When the node was shown, all of the picture with it, or when what was tapped over it has gone. */
  private cameUpAt(node: Node) {
    const { tapped } = this;
    const uncoveredAt = tapped && !tapped.activeInHierarchy ? tapped.changedAt : Number.NEGATIVE_INFINITY;
    return Math.max(node.changedAt, curtain.raisedAt, uncoveredAt);
  }
}

export const finger = new Finger();
