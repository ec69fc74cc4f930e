import { type Node, NodeEvent } from "#engine/node";
import { getCaptureEvent, type Touch, type TouchEvent } from "#engine/touch";

/** Minimum change in the distance between two fingers, as a share of that distance. */
const MIN_PINCH_CHANGE = 0.25;

/** Detects pinch gestures on the map. */
export class MapPinch {
  private readonly touches = new Map<number, Touch>();
  private distance = 0;

  constructor(
    private readonly node: Node,
    private readonly view: { locked: boolean },
    private readonly onPinch: (isSpread: boolean) => void,
  ) {
    node.on(getCaptureEvent(NodeEvent.touchStart), this.onStart, this);
    node.on(getCaptureEvent(NodeEvent.touchMove), this.onMove, this);
    node.on(getCaptureEvent(NodeEvent.touchEnd), this.onEnd, this);
    node.on(getCaptureEvent(NodeEvent.touchCancel), this.onEnd, this);
  }

  private onStart({ touch }: TouchEvent) {
    this.touches.set(touch.id, touch);
    this.distance = this.measureDistance();
    if (this.touches.size < 2) return;
    // Make sure that two fingers neither move the map nor press anything on it.
    this.view.locked = true;
    for (const finger of this.touches.values()) finger.claim(this.node);
  }

  private onMove() {
    const ratio = this.measureDistance() / this.distance;
    if (this.touches.size !== 2 || Math.abs(ratio - 1) < MIN_PINCH_CHANGE) return;
    this.distance = this.measureDistance();
    this.onPinch(ratio > 1);
  }

  private onEnd({ touch }: TouchEvent) {
    this.touches.delete(touch.id);
    if (this.touches.size === 0) this.view.locked = false;
  }

  private measureDistance() {
    const [a, b] = this.touches.values();
    return a && b ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
  }
}
