import { clock } from "./clock";
import { game } from "./game";
import { contains, inverseTransformPoint } from "./geometry";
import { type Node, NodeEvent } from "./node";
import { tapGuard } from "./tap_guard";

/** One finger on the screen, or the pressed mouse. Positions are in scene coordinates, with y pointing up. */
export class Touch {
  startX: number;
  startY: number;
  lastX: number;
  lastY: number;
  /** The node that has claimed the touch for itself. */
  owner: Node | undefined = undefined;
  /** Set by the touched node if it ignores the touch as unintended. */
  isIgnored = false;
  /** Whether the system ended the touch, although the finger wasn't lifted. */
  isLost = false;
  /**
   * @internal Nodes that received the touch. Each path begins with the touched node and leads up the tree.
   */
  paths: Node[][] = [];

  constructor(
    readonly id: number,
    public x: number,
    public y: number,
    /** When the finger touched the screen. The game may process this only after a long frame. */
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
   * Takes the touch away from all nodes below this one, for example when a list starts to scroll. Nodes above
   * still receive it, and can tell by `owner` that it isn't theirs.
   */
  claim(node: Node) {
    this.owner = node;
    for (let i = 0; i < this.paths.length; i++) {
      const path = this.paths[i];
      this.paths[i] = path.filter((other) => !node.isAncestorOf(other));
      for (const other of path)
        if (node.isAncestorOf(other)) emitTouch(other, NodeEvent.touchCancel, new TouchEvent(this, other));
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
  hasReached(node: Node) {
    return this.paths.some((path) => path.includes(node));
  }
}

export class TouchEvent {
  isStopped = false;
  isPassedOn = false;

  constructor(
    readonly touch: Touch,
    /** The node that was touched. The listener's own node may be above it. */
    readonly target: Node,
  ) {}

  /**
   * Stops the event before it reaches the nodes above, or those below if the listener is registered for
   * `getCaptureEvent`.
   */
  stop() {
    this.isStopped = true;
  }

  /** Lets the touch also reach what lies behind this node. */
  pass() {
    this.isPassedOn = true;
  }
}

/** A turn of the mouse wheel over a node. Up and right are positive. */
export class WheelEvent {
  isStopped = false;
  isPassedOn = false;

  constructor(
    readonly deltaX: number,
    readonly deltaY: number,
  ) {}

  /** Stops the event before it reaches the nodes above. */
  stop() {
    this.isStopped = true;
  }

  /** Lets the event also reach what lies behind this node. */
  pass() {
    this.isPassedOn = true;
  }
}

const { touchStart, touchMove, touchEnd, touchCancel } = NodeEvent;
/** Event names for `getCaptureEvent`. Built once, because every movement of a finger needs them. */
const capturedNames = new Map<string, string>(
  [touchStart, touchMove, touchEnd, touchCancel].map((event) => [event, `${event}:capture`]),
);

/** Returns the event name under which listeners receive a touch before the node's children do. */
export function getCaptureEvent(event: string) {
  return capturedNames.get(event) ?? `${event}:capture`;
}

function hasTouchListener(node: Node) {
  for (const [event, before] of capturedNames)
    if (node.hasListener(event) || node.hasListener(before)) return true;
  return false;
}

function emitTouch(node: Node, event: string, touchEvent: TouchEvent) {
  if (node.isValid && node.activeInHierarchy && !node.isTouchPaused) node.emit(event, touchEvent);
}

function isOver(node: Node, x: number, y: number) {
  return node.touchShape ? node.touchShape(x, y) : contains(node.box, x, y);
}

class Touches {
  /** Position and time of the last touch's end. */
  lastTap = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY };
  /** If false, a new touch ends the previous one, so that no two buttons can be pressed at the same time. */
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
      // Skip nodes that have already received the touch, as the parent of a node that passed it on.
      if (touch.hasReached(node)) return false;
      const path = [node];
      for (let up = node.parent; up; up = up.parent)
        if (hasTouchListener(up) && !touch.hasReached(up)) path.push(up);
      touch.paths.push(path);
      return !this.deliver(NodeEvent.touchStart, touch, path).isPassedOn;
    });
    const node = touch.paths.at(-1)?.[0];
    if (touch.isIgnored || node?.isTouchPaused) tapGuard.noteIgnoredTap(touch);
    else tapGuard.noteTap(node, x, y);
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
    // Forget the last tap if this touch was a drag.
    if (touch.owner) tapGuard.forgetTap();
    for (const path of touch.paths) this.finish(touch, path, true);
  }

  /** Ends a touch that the system has interrupted, for a call or because the window lost its focus. */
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

  /** Handles the mouse wheel at a position. Deltas are in design units; up and right are positive. */
  wheel(x: number, y: number, deltaX: number, deltaY: number) {
    this.offer(x, y, (node) => {
      const event = new WheelEvent(deltaX, deltaY);
      for (let up: Node | undefined = node; up && !event.isStopped; up = up.parent)
        up.emit(NodeEvent.wheel, event);
      return !event.isPassedOn;
    });
  }

  /** Taps the center of a node, as a player would. */
  tap(node: Node) {
    const { x, y, width, height } = node.worldBox;
    this.start(-1, x + width / 2, y + height / 2);
    this.end(-1, x + width / 2, y + height / 2);
  }

  private offer(x: number, y: number, take: (node: Node) => boolean) {
    for (const root of [game.scene, ...game.persistentNodes].reverse())
      if (this.visit(root, x, y, take)) return;
  }

  /**
   * Offers a touch or a turn of the mouse wheel to the nodes at this position, topmost first, until one keeps
   * it. Returns whether one did.
   */
  private visit(node: Node, x: number, y: number, take: (node: Node) => boolean): boolean {
    if (!node.activeInHierarchy) return false;
    const point = inverseTransformPoint(node.getLocalMatrix(), x, y);
    if (!point || (node.clip && !node.clip(point.x, point.y))) return false;
    for (let i = node.children.length - 1; i >= 0; i--)
      if (node.children[i] && this.visit(node.children[i], point.x, point.y, take)) return true;
    return hasTouchListener(node) && isOver(node, point.x, point.y) && take(node);
  }

  private deliver(event: string, touch: Touch, path: Node[], getEventName?: (node: Node) => string) {
    const sentEvent = new TouchEvent(touch, path[0]);
    for (let i = path.length - 1; i >= 0 && !sentEvent.isStopped; i--)
      emitTouch(path[i], getCaptureEvent(getEventName?.(path[i]) ?? event), sentEvent);
    for (const node of path) {
      if (sentEvent.isStopped) break;
      emitTouch(node, getEventName?.(node) ?? event, sentEvent);
    }
    return sentEvent;
  }

  /** Sends an end event to the nodes under the lifted finger, and a cancel event to the others. */
  private finish(touch: Touch, path: Node[], wasLifted: boolean) {
    this.deliver(NodeEvent.touchCancel, touch, path, (node) => {
      const point = wasLifted && node.isValid ? node.toLocal(touch.x, touch.y) : undefined;
      return point && isOver(node, point.x, point.y) ? NodeEvent.touchEnd : NodeEvent.touchCancel;
    });
  }
}

export const touches = new Touches();
