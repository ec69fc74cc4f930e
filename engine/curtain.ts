import { arrivals } from "./arrivals";
import { clock } from "./clock";
import type { Node } from "./node";
import { comesIntoSight, LONG_SEEN } from "./sight";

/** Milliseconds that a screen waits for its pictures, unless it says otherwise. */
const PATIENCE = 250;
/** Milliseconds that a part does; without it, its screen can be used. */
const PART_PATIENCE = 1000;
/** Milliseconds that the picture waits for a screen that may still be asked for. */
const HOLD = 500;
/** Milliseconds in which those that still lack some then are helped on. */
const LATE = 2000;

/** Frames a second that numbers of tasks a frame are meant for. */
const FULL_RATE = 60;
/** A frame does so many times as much while a screen waits: mostly all there is. */
const HASTE = 100;

interface Waiting {
  node: Node;
  /** Nothing else can be seen beside it: the picture stands still until it is there. */
  coversAll: boolean;
  /** The screen around it is seen already. */
  isPart?: boolean;
  /** It waits for the next screen below the node. */
  isHold?: boolean;
  until: number;
  isSeen: boolean;
  shown?: () => void;
}

/**
 * Keeps screens out of sight until all that they show at first is there, for a moment at most. It is only for the
 * eye: the game goes on behind it, and without a picture nobody waits.
 */
class Curtain {
  /** The picture hangs it up. */
  isHung = false;
  /** When the whole picture last made way for another. */
  raised = LONG_SEEN;
  private waiting: Waiting[] = [];

  /** A screen is on its way. */
  get isDown() {
    return this.waiting.some(({ isSeen, isPart }) => !isSeen && !isPart);
  }

  get coversAll() {
    return this.waiting.some(({ isSeen, coversAll }) => !isSeen && coversAll);
  }

  /** A screen is not whole yet: its pictures go before everything else. */
  get isInHaste() {
    return this.waiting.length > 0;
  }

  /** How many times its usual work a queue does in a frame: slow devices have fewer frames, but no less to show. */
  pace(seconds: number) {
    if (!this.isHung) return 1;
    return this.isInHaste ? HASTE : Math.max(1, Math.round(seconds * FULL_RATE));
  }

  /** Shows a node only once it is whole. */
  lower(node: Node, coversAll: boolean, patience = PATIENCE) {
    if (!this.isHung) return;
    const isHeld = this.waiting.some((each) => each.isHold && each.node.isAncestorOf(node));
    this.waiting.push({
      node,
      coversAll: coversAll || isHeld,
      until: clock.steady() + patience,
      isSeen: false,
    });
  }

  /** Shows a part that its screen learns of later, whole as well: a gloop comes with its wings. */
  lowerPart(node: Node) {
    if (!this.isHung) return;
    const until = clock.steady() + PART_PATIENCE;
    this.waiting.push({ node, coversAll: false, isPart: true, until, isSeen: false });
  }

  /** The picture stands still until the next screen below this node is whole: what lies between would only flash up. */
  hold(node: Node) {
    if (!this.isHung) return;
    this.waiting.push({ node, coversAll: true, isHold: true, until: clock.steady() + HOLD, isSeen: false });
  }

  /** Calls when a node can be seen: now, if it doesn't wait. */
  whenShown(node: Node, shown: () => void) {
    const waiting = this.waiting.find((each) => each.node === node && !each.isSeen);
    if (waiting) waiting.shown = shown;
    else shown();
  }

  /**
   * Before the picture is drawn: `show` takes a node out of sight, or puts it there. Tells whether somebody was told,
   * who may have changed his screen.
   */
  update(show: (node: Node, on: boolean) => void) {
    const now = clock.steady();
    const before = this.waiting.filter(({ isSeen }) => !isSeen);
    this.waiting = this.waiting.filter(({ node, until, isPart, isHold }) =>
      isHold
        ? now < until && !before.some((next) => next.node !== node && node.isAncestorOf(next.node))
        : node.activeInHierarchy && now < until + LATE && !arrivals.isWhole(node, isPart),
    );
    for (const each of before) {
      each.isSeen = now >= each.until || !this.waiting.includes(each);
      if (each.isSeen && each.coversAll) this.raised = comesIntoSight();
      if (each.isSeen || !each.coversAll) show(each.node, each.isSeen);
      if (each.isSeen && each.node.activeInHierarchy) each.shown?.();
    }
    return before.some(({ isSeen }) => isSeen);
  }
}

export const curtain = new Curtain();
