import { clock } from "./clock";
import { finger } from "./finger";
import { game } from "./game";
import { applyInverse, contains } from "./geometry";
import { type Node, NodeEvent } from "./node";

/** One finger on the screen. Places are those of the scene, y up. */
export class Touch {
  startX: number;
  startY: number;
  lastX: number;
  lastY: number;
  /** The node that keeps the touch for itself. */
  owner: Node | undefined = undefined;
  /** Whom it reached didn't take it for a wish. */
  isIgnored = false;
  /** The system took the finger away: it has let go of nothing. */
  isLost = false;
  /** @internal Nodes that took the touch, the touched one first, then those above it in the tree. */
  paths: Node[][] = [];

  constructor(
    readonly id: number,
    public x: number,
    public y: number,
    /** When the finger came down: the game may hear of it only after a long frame. */
    readonly time = clock.steady(),
  ) {
    this.startX = this.lastX = x;
    this.startY = this.lastY = y;
  }

  get deltaX() {
    return this.x - this.lastX;
  }

  get deltaY() {
    return this.y - this.lastY;
  }

  /**
   * Takes the touch away from everybody below this node: a list that starts to scroll does it. Those above
   * still hear of it, and see by its owner that it is not theirs.
   */
  claim(node: Node) {
    this.owner = node;
    for (let i = 0; i < this.paths.length; i++) {
      const path = this.paths[i];
      this.paths[i] = path.filter((other) => !node.isAncestorOf(other));
      for (const other of path)
        if (node.isAncestorOf(other)) send(other, NodeEvent.touchCancel, new TouchEvent(this, other));
    }
  }

  /** @internal */
  moveTo(x: number, y: number) {
    this.lastX = this.x;
    this.lastY = this.y;
    this.x = x;
    this.y = y;
  }

  /** @internal */
  isTakenBy(node: Node) {
    return this.paths.some((path) => path.includes(node));
  }
}

export class TouchEvent {
  stopped = false;
  passed = false;

  constructor(
    readonly touch: Touch,
    /** The node that was touched; the listener's own node may lie above it. */
    readonly target: Node,
  ) {}

  /** Keeps the event from the nodes above. */
  stop() {
    this.stopped = true;
  }

  /** Lets the touch go on to what lies behind this node as well. */
  pass() {
    this.passed = true;
  }
}

/** The wheel of a mouse, turned over a node; up and to the right are positive. */
export class WheelEvent {
  stopped = false;
  passed = false;

  constructor(
    readonly deltaX: number,
    readonly deltaY: number,
  ) {}

  /** Keeps the event from the nodes above. */
  stop() {
    this.stopped = true;
  }

  /** Lets the wheel turn what lies behind this node. */
  pass() {
    this.passed = true;
  }
}

const { touchStart, touchMove, touchEnd, touchCancel } = NodeEvent;
/** Made once: a moving finger asks for these names all the time. */
const capturedNames = new Map<string, string>(
  [touchStart, touchMove, touchEnd, touchCancel].map((event) => [event, `${event}:capture`]),
);

/** Listeners under this name hear of a touch before the node's children do. */
export function captured(event: string) {
  return capturedNames.get(event) ?? `${event}:capture`;
}

function takesTouches(node: Node) {
  for (const [event, before] of capturedNames)
    if (node.hasListener(event) || node.hasListener(before)) return true;
  return false;
}

function send(node: Node, event: string, touchEvent: TouchEvent) {
  if (node.isValid && node.activeInHierarchy && !node.touchPaused) node.emit(event, touchEvent);
}

function covers(node: Node, x: number, y: number) {
  return node.touchShape ? node.touchShape(x, y) : contains(node.box, x, y);
}

class Touches {
  /** Where and when a finger was last lifted. */
  lastTap = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY };
  /** Off: with a new finger the one before counts as lifted, so that no two buttons are pressed at a time. */
  multiTouch = true;
  private readonly active = new Map<number, Touch>();

  get count() {
    return this.active.size;
  }

  start(id: number, x: number, y: number, time?: number) {
    this.cancel(id);
    if (!this.multiTouch) for (const other of [...this.active.values()]) this.end(other.id, other.x, other.y);
    const touch = new Touch(id, x, y, time);
    this.active.set(id, touch);
    this.offer(x, y, (node) => {
      // Above a node that lets the touch through lie some that have it already.
      if (touch.isTakenBy(node)) return false;
      const path = [node];
      for (let up = node.parent; up; up = up.parent)
        if (takesTouches(up) && !touch.isTakenBy(up)) path.push(up);
      touch.paths.push(path);
      return !this.deliver(NodeEvent.touchStart, touch, path).passed;
    });
    const node = touch.paths.at(-1)?.[0];
    if (touch.isIgnored || node?.touchPaused) finger.tapsInVain(touch);
    else finger.taps(node, x, y);
  }

  move(id: number, x: number, y: number) {
    const touch = this.active.get(id);
    if (!touch) return;
    touch.moveTo(x, y);
    for (const path of touch.paths) this.deliver(NodeEvent.touchMove, touch, path);
  }

  end(id: number, x: number, y: number) {
    const touch = this.active.get(id);
    if (!touch) return;
    touch.moveTo(x, y);
    this.active.delete(id);
    this.lastTap = { x, y, time: clock.steady() };
    // What was moved was no tap, and the next one is.
    if (touch.owner) finger.leaves();
    for (const path of touch.paths) this.finish(touch, path, true);
  }

  /** The system took the finger away: a call came in, the window lost its focus. */
  cancel(id: number) {
    const touch = this.active.get(id);
    if (!touch) return;
    this.active.delete(id);
    touch.isLost = true;
    for (const path of touch.paths) this.finish(touch, path, false);
  }

  cancelAll() {
    for (const id of [...this.active.keys()]) this.cancel(id);
  }

  /** The wheel turned over this place; the deltas are in design units, up and to the right positive. */
  wheel(x: number, y: number, deltaX: number, deltaY: number) {
    this.offer(x, y, (node) => {
      const event = new WheelEvent(deltaX, deltaY);
      for (let up: Node | undefined = node; up && !event.stopped; up = up.parent)
        up.emit(NodeEvent.wheel, event);
      return !event.passed;
    });
  }

  /** A whole tap at the middle of a node, as a player's finger does it. */
  tap(node: Node) {
    const { x, y, width, height } = node.worldBox;
    this.start(-1, x + width / 2, y + height / 2);
    this.end(-1, x + width / 2, y + height / 2);
  }

  private offer(x: number, y: number, take: (node: Node) => boolean) {
    for (const root of [game.scene, ...game.kept].reverse()) if (this.visit(root, x, y, take)) return;
  }

  /** Offers the touch to the nodes under it, the topmost first, until one keeps it. */
  private visit(node: Node, x: number, y: number, take: (node: Node) => boolean): boolean {
    if (!node.activeInHierarchy) return false;
    const place = applyInverse(node.localMatrix(), x, y);
    if (!place || (node.clip && !node.clip(place.x, place.y))) return false;
    for (let i = node.children.length - 1; i >= 0; i--)
      if (node.children[i] && this.visit(node.children[i], place.x, place.y, take)) return true;
    return takesTouches(node) && covers(node, place.x, place.y) && take(node);
  }

  private deliver(event: string, touch: Touch, path: Node[], eventFor?: (node: Node) => string) {
    const sent = new TouchEvent(touch, path[0]);
    for (let i = path.length - 1; i >= 0 && !sent.stopped; i--)
      send(path[i], captured(eventFor?.(path[i]) ?? event), sent);
    for (const node of path) {
      if (sent.stopped) break;
      send(node, eventFor?.(node) ?? event, sent);
    }
    return sent;
  }

  /** Released over a node it is an end for that node, elsewhere a cancel. */
  private finish(touch: Touch, path: Node[], released: boolean) {
    this.deliver(NodeEvent.touchCancel, touch, path, (node) => {
      const place = released && node.isValid ? node.toLocal(touch.x, touch.y) : undefined;
      return place && covers(node, place.x, place.y) ? NodeEvent.touchEnd : NodeEvent.touchCancel;
    });
  }
}

export const touches = new Touches();
