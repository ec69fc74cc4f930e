import type { Node } from "./node";
import { screenReveal } from "./screen_reveal";
import type { Touch } from "./touch";
import { getVisibilityFromNow, LONG_VISIBLE } from "./visibility";

/** Milliseconds that a player needs to read what has appeared under their finger. */
const READING_MS = 500;
/** A player who taps again within this many milliseconds hasn't looked at the effect of the last tap. */
const QUICK_TAP_MS = 300;
/** Taps closer together than this, in design units, are meant for the same spot. */
const SAME_SPOT_DISTANCE = 80;

/**
 * Detects taps that come too soon after a change for the player to have read the button under their finger. A
 * player who keeps tapping in one spot means what was there before, so buttons with a price check this first.
 */
class TapGuard {
  /** The node under the last tap that wasn't ignored; undefined if there was none. */
  private tappedNode: Node | undefined = undefined;
  /** Position of the last tap that wasn't ignored; infinite after a drag. */
  private x = Number.POSITIVE_INFINITY;
  private y = 0;
  /** When the effect of a tap on `tappedNode` changed; `LONG_VISIBLE` if it is still the same. */
  private effectChange = LONG_VISIBLE;
  /** Until this time the player is tapping quickly, and hasn't read the change. */
  private tappingUntil = 0;

  /** Whether a tap came too early to be meant for the node. */
  isTooEarlyFor(node: Node, { x, y, time }: Touch) {
    if (Math.hypot(x - this.x, y - this.y) >= SAME_SPOT_DISTANCE) return false;
    const readAt = node === this.tappedNode ? this.changeReadAt : this.getVisibleSince(node) + READING_MS;
    return time < readAt;
  }

  noteTap(node: Node | undefined, x: number, y: number) {
    this.tappedNode = node;
    this.x = x;
    this.y = y;
    this.effectChange = LONG_VISIBLE;
    this.tappingUntil = 0;
  }

  /** Registers a tap that was ignored. While the player taps quickly, the change still counts as unread. */
  noteIgnoredTap({ time }: Touch) {
    if (time < this.changeReadAt) this.tappingUntil = time + QUICK_TAP_MS;
  }

  /**
   * Registers that the touch was a drag, not a tap. The next tap is meant for what it hits, wherever that is.
   */
  forgetTap() {
    this.x = Number.POSITIVE_INFINITY;
  }

  /** Registers that a tap on the node has a different effect from now on. */
  noteChange(node: Node) {
    if (node === this.tappedNode) this.effectChange = getVisibilityFromNow();
  }

  private get changeReadAt() {
    return Math.max(this.effectChange.at + READING_MS, this.tappingUntil);
  }

  /**
   * Returns when the node became visible: by itself, with the screen, or because the tapped node that covered
   * it was hidden.
   */
  private getVisibleSince(node: Node) {
    const { tappedNode } = this;
    const uncoveredAt =
      tappedNode && !tappedNode.activeInHierarchy ? tappedNode.activeChange.at : LONG_VISIBLE.at;
    return Math.max(node.activeChange.at, screenReveal.lastReveal.at, uncoveredAt);
  }
}

export const tapGuard = new TapGuard();
