import { clock } from "./clock";
import type { Node } from "./node";
import { pendingLoads } from "./pending_loads";
import { getVisibilityFromNow, LONG_VISIBLE } from "./visibility";

/** Default for the maximum number of milliseconds that a screen waits for its images. */
const MAX_WAIT_MS = 250;
/**
 * Maximum number of milliseconds that a part of a screen waits for its images. Longer than for a screen,
 * because the rest can already be used.
 */
const MAX_PART_WAIT_MS = 1000;
/** Maximum number of milliseconds that the display stays frozen until the next screen is opened. */
const MAX_HOLD_MS = 500;
/** Milliseconds for which a screen that was shown incomplete still loads with priority. */
const EXTRA_PRIORITY_MS = 2000;

/** Frame rate for which task queues set their number of tasks per frame. */
const NORMAL_FRAME_RATE = 60;
/**
 * Factor for the number of tasks per frame while a screen waits. High enough to finish all of them, in most
 * cases.
 */
const WAITING_WORK_FACTOR = 100;

interface Waiting {
  node: Node;
  /**
   * Whether the whole display stays frozen until the wait ends, as for a node that covers everything else.
   */
  coversAll: boolean;
  /** Whether the node is part of a screen that is already visible. */
  isPart?: boolean;
  /** Whether to wait for the next screen that opens below this node. */
  isHold?: boolean;
  deadline: number;
  isSeen: boolean;
  onShown?: () => void;
}

/**
 * Keeps new screens invisible until everything that they show first has loaded, up to a short limit. This
 * only affects the display: the game goes on in the meantime, and without a renderer nothing waits.
 */
class ScreenReveal {
  /** Whether there is a renderer, which sets this itself. */
  isEnabled = false;
  /** When the display was last unfrozen. */
  lastReveal = LONG_VISIBLE;
  private waiting: Waiting[] = [];

  /** Whether a screen, not only a part of one, is still invisible or about to open. */
  get isHidingScreen() {
    return this.waiting.some(({ isSeen, isPart }) => !isSeen && !isPart);
  }

  /**
   * Whether the display is frozen, because a screen that covers everything is still loading, or because the
   * next screen is about to open.
   */
  get isDisplayFrozen() {
    return this.waiting.some(({ isSeen, coversAll }) => !isSeen && coversAll);
  }

  /** Whether a screen or a part of one is incomplete. Its images then load before everything else. */
  get isWaiting() {
    return this.waiting.length > 0;
  }

  /**
   * Returns the factor by which a task queue raises its number of tasks in this frame. Slow devices have
   * fewer frames, but no less to show. `seconds` have passed since the last frame.
   */
  getWorkFactor(seconds: number) {
    if (!this.isEnabled) return 1;
    return this.isWaiting ? WAITING_WORK_FACTOR : Math.max(1, Math.round(seconds * NORMAL_FRAME_RATE));
  }

  /**
   * Keeps a node invisible until it is complete, or until `maxWaitMs` have passed. With `coversAll`, the
   * whole display stays frozen instead.
   */
  hideUntilLoaded(node: Node, coversAll: boolean, maxWaitMs = MAX_WAIT_MS) {
    if (!this.isEnabled) return;
    const isHeld = this.waiting.some((each) => each.isHold && each.node.isAncestorOf(node));
    this.waiting.push({
      node,
      coversAll: coversAll || isHeld,
      deadline: clock.steady() + maxWaitMs,
      isSeen: false,
    });
  }

  /**
   * Keeps a part that was added to a visible screen invisible until it is complete, but for a second at most.
   * This way, a gloop appears together with its wings.
   */
  hidePartUntilLoaded(node: Node) {
    if (!this.isEnabled) return;
    const until = clock.steady() + MAX_PART_WAIT_MS;
    this.waiting.push({ node, coversAll: false, isPart: true, deadline: until, isSeen: false });
  }

  /**
   * Freezes the display until the next screen below this node is complete, to hide the state in between.
   * Gives up if no screen opens within half a second.
   */
  holdUntilNextScreen(node: Node) {
    if (!this.isEnabled) return;
    this.waiting.push({
      node,
      coversAll: true,
      isHold: true,
      deadline: clock.steady() + MAX_HOLD_MS,
      isSeen: false,
    });
  }

  /** Calls the callback once the node is visible, or immediately if it isn't waiting. */
  whenShown(node: Node, onShown: () => void) {
    const waiting = this.waiting.find((each) => each.node === node && !each.isSeen);
    if (waiting) waiting.onShown = onShown;
    else onShown();
  }

  /**
   * Runs before each frame is drawn. `show` makes a node visible or invisible. Returns whether any node was
   * revealed, because its `onShown` callback may have changed the screen.
   */
  update(show: (node: Node, on: boolean) => void) {
    const now = clock.steady();
    const before = this.waiting.filter(({ isSeen }) => !isSeen);
    this.waiting = this.waiting.filter(({ node, deadline, isPart, isHold }) =>
      isHold
        ? now < deadline && !before.some((next) => next.node !== node && node.isAncestorOf(next.node))
        : node.activeInHierarchy &&
          now < deadline + EXTRA_PRIORITY_MS &&
          !pendingLoads.isComplete(node, isPart),
    );
    for (const each of before) {
      each.isSeen = now >= each.deadline || !this.waiting.includes(each);
      if (each.isSeen && each.coversAll) this.lastReveal = getVisibilityFromNow();
      if (each.isSeen || !each.coversAll) show(each.node, each.isSeen);
      if (each.isSeen && each.node.activeInHierarchy) each.onShown?.();
    }
    return before.some(({ isSeen }) => isSeen);
  }
}

export const screenReveal = new ScreenReveal();
