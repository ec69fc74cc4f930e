import { Component, component } from "../component";
import type { Point, Size } from "../geometry";
import { type Node, NodeEvent } from "../node";
import { getCaptureEvent, type Touch, type TouchEvent, type WheelEvent } from "../touch";
import { Layout } from "./layout";
import { ScrollAxis } from "./scroll_axis";

/** Distance after which a finger scrolls instead of pressing what is under it. */
const DRAG_DISTANCE = 8;
/** Duration of a scroll by the mouse wheel, in seconds. */
const WHEEL_SECONDS = 0.12;

/**
 * Scrolls its content, which is visible within the content's parent. Offsets grow from the upper left corner.
 * The node emits "scroll-began", "scrolling" (when the offset has changed), "scroll-ended", and "bounce-top"
 * or "bounce-bottom" when the content begins to return from beyond its upper or lower end.
 */
@component("ScrollView")
export class ScrollView extends Component {
  static override readonly values: readonly string[] = [
    "content",
    "horizontal",
    "vertical",
    "inertia",
    "elastic",
    "bounceDuration",
    "locked",
  ];

  horizontal = false;
  vertical = true;
  /** Whether the content moves on after the finger is lifted. */
  inertia = true;
  /** Whether the content can be pulled beyond its ends. */
  elastic = true;
  /** Duration, in seconds, of the content's way back from beyond its end. */
  bounceDuration = 0.35;
  protected readonly x = new ScrollAxis(this, false);
  protected readonly y = new ScrollAxis(this, true);
  private _content: Node | undefined = undefined;
  private _locked = false;
  private touch: Touch | undefined = undefined;
  private isDragging = false;
  private wasReleased = false;
  private isMoving = false;
  private isBouncing = false;
  /** Whether an offset was set. If not, the view shows the start of the content. */
  private hasOffset = false;
  /** Units of the content per unit of the screen. */
  private contentScale = 1;
  private readonly savedOffset = { x: 0, y: 0 };
  private readonly reportedOffset = { x: 0, y: 0 };

  get content() {
    return this._content;
  }

  set content(value: Node | undefined) {
    this._content?.offOwner(this);
    this._content = value;
    value?.on(NodeEvent.position, this.saveOffset, this);
    value?.on(NodeEvent.size, this.onResized, this);
    this.saveOffset();
  }

  /** Whether touches and the mouse wheel are ignored. Code can still scroll. */
  get locked() {
    return this._locked;
  }

  set locked(value: boolean) {
    this._locked = value;
    if (value) this.releaseTouch();
  }

  /** Size of the area in which the content is visible. */
  get viewSize(): Size {
    const { width, height } = this._content?.parent ?? this.node;
    return { width, height };
  }

  get isScrolling() {
    return this.isMoving;
  }

  /** Whether a finger is on the view. */
  get isTouched() {
    return this.touch !== undefined;
  }

  /** Whether the finger hasn't moved yet, and may still press what it touched. */
  get isPressed() {
    return this.isTouched && !this.isDragging;
  }

  getScrollOffset(): Point {
    return { x: this.x.offset, y: this.y.offset };
  }

  getMaxScrollOffset(): Point {
    this._content?.getComponent(Layout)?.updateIfChanged();
    return { x: this.x.limit, y: this.y.limit };
  }

  /** Scrolls to an offset, immediately or over some seconds. A direction that is left out doesn't change. */
  scrollToOffset({ x, y }: Partial<Point>, seconds = 0) {
    // Include rows that were added in this frame.
    this._content?.getComponent(Layout)?.updateIfChanged();
    this.stop();
    this.hasOffset = true;
    if (x !== undefined) this.x.scrollTo(x, seconds);
    if (y !== undefined) this.y.scrollTo(y, seconds);
    if (seconds > 0) this.beginScrolling();
    else this.notifyScrolling();
  }

  /** Scrolls to a share of the maximum offset: 0 is the start, 1 the end. */
  scrollToFraction({ x, y }: Partial<Point>, seconds = 0) {
    const max = this.getMaxScrollOffset();
    this.scrollToOffset({ x: x && x * max.x, y: y && y * max.y }, seconds);
  }

  scrollToTop(seconds = 0) {
    this.scrollToFraction({ y: 0 }, seconds);
  }

  scrollToBottom(seconds = 0) {
    this.scrollToFraction({ y: 1 }, seconds);
  }

  scrollToLeft(seconds = 0) {
    this.scrollToFraction({ x: 0 }, seconds);
  }

  scrollToRight(seconds = 0) {
    this.scrollToFraction({ x: 1 }, seconds);
  }

  /** Stops the content where it is, or at the end beyond which it was pulled. */
  stop() {
    this.releaseTouch();
    this.wasReleased = false;
    this.x.settle();
    this.y.settle();
    this.isBouncing = false;
    if (!this.isMoving) return;
    this.isMoving = false;
    this.notifyScrolling();
    this.node.emit("scroll-ended", this);
  }

  override onEnable() {
    const { touchStart, touchMove, touchEnd, touchCancel, wheel, size } = NodeEvent;
    this.node.on(touchStart, this.onTouchStart, this);
    this.node.on(touchMove, this.onTouchMove, this);
    // Capture the end of a touch, because nodes in the list may stop the event.
    this.node.on(getCaptureEvent(touchEnd), this.onTouchEnd, this);
    this.node.on(getCaptureEvent(touchCancel), this.onTouchEnd, this);
    // Also listen without capturing. This event comes alone when a list around this one has claimed the
    // touch.
    this.node.on(touchCancel, this.onTouchEnd, this);
    this.node.on(wheel, this.onWheel, this);
    this._content?.parent?.on(size, this.onResized, this);
    if (this.hasOffset) this.onResized();
    else this.scrollToOffset({ x: 0, y: 0 });
  }

  override onDisable() {
    this.stop();
    this.node.offOwner(this);
    this._content?.parent?.offOwner(this);
  }

  override update(seconds: number) {
    if (!this.isMoving) return;
    if (this.isDragging) {
      this.x.updateSpeed(seconds);
      this.y.updateSpeed(seconds);
      this.notifyScrolling();
      return;
    }
    // Wait for the finger that stopped the list, because it may still press something.
    if (this.touch) return;
    if (this.wasReleased) {
      this.wasReleased = false;
      this.x.release(seconds);
      this.y.release(seconds);
      this.onReleased();
    }
    const moves = this.x.step(seconds);
    const stillMoves = this.y.step(seconds) || moves;
    this.notifyBounce();
    this.notifyScrolling();
    if (!stillMoves) this.stop();
  }

  /** Called after the finger was lifted, when the speed is known. */
  protected onReleased() {}

  protected beginScrolling() {
    if (this.isMoving) return;
    this.isMoving = true;
    this.node.emit("scroll-began", this);
  }

  private onTouchStart({ touch }: TouchEvent) {
    if (this._locked || !this.canTake(touch)) return;
    this.touch = touch;
    if (!this.isMoving) return;
    const wasFast = this.x.isFast || this.y.isFast;
    this.x.stop();
    this.y.stop();
    if (wasFast) this.beginDrag(touch);
  }

  private onTouchMove({ touch }: TouchEvent) {
    if (touch !== this.touch || !this.canTake(touch)) return;
    if (this.isDragging) {
      this.drag(touch.deltaX, touch.deltaY);
      return;
    }
    const x = touch.x - touch.startX;
    const y = touch.y - touch.startY;
    if (!this.canScrollBy(Math.abs(x), Math.abs(y))) return;
    this.beginDrag(touch);
    this.drag(subtractDragDistance(x), subtractDragDistance(y));
  }

  /** Whether this list may scroll with a touch. A slider or a list inside it may have claimed the touch. */
  private canTake({ owner }: Touch) {
    return !owner || owner === this.node;
  }

  /** Whether a movement scrolls this list. If not, it is left to a list around it. */
  private canScrollBy(x: number, y: number) {
    const canMoveX = this.x.canMove;
    const canMoveY = this.y.canMove;
    return (
      (canMoveX && x >= DRAG_DISTANCE && (x >= y || canMoveY)) ||
      (canMoveY && y >= DRAG_DISTANCE && (y >= x || canMoveX))
    );
  }

  private beginDrag(touch: Touch) {
    touch.claim(this.node);
    this.isDragging = true;
    const { a, b } = this.node.getWorldMatrix();
    this.contentScale = 1 / (Math.hypot(a, b) || 1);
    this.beginScrolling();
  }

  private drag(x: number, y: number) {
    this.x.pull(-x * this.contentScale);
    this.y.pull(y * this.contentScale);
  }

  private onTouchEnd({ touch }: TouchEvent) {
    if (touch === this.touch) this.releaseTouch();
  }

  private releaseTouch() {
    this.touch = undefined;
    if (this.isDragging) this.wasReleased = true;
    this.isDragging = false;
  }

  protected onWheel(event: WheelEvent) {
    if (this._locked) return;
    const { deltaX, deltaY } = event;
    // Let the mouse wheel, which only turns up and down, also scroll horizontal lists, unless they are in a
    // vertical one.
    const isTurned = !this.y.canMove && Math.abs(deltaY) > Math.abs(deltaX) && !this.isInVerticalList;
    const distanceX = isTurned ? -deltaY : deltaX;
    const hasScrolled = [this.scrollByWheel(this.x, distanceX), this.scrollByWheel(this.y, -deltaY)];
    // Leave the wheel to a list around this one if this one is at its end.
    if (!hasScrolled.includes(true)) return;
    event.stop();
    this.releaseTouch();
    this.wasReleased = false;
    this.beginScrolling();
  }

  private get isInVerticalList() {
    for (let up = this.node.parent; up; up = up.parent) {
      const list = up.getComponent(ScrollView);
      if (list && !list._locked && list.y.canMove) return true;
    }
    return false;
  }

  private scrollByWheel(axis: ScrollAxis, distance: number) {
    const goal = axis.clamp(axis.goal + distance);
    if (!axis.canMove || goal === axis.goal) return false;
    axis.scrollTo(goal, WHEEL_SECONDS);
    return true;
  }

  private notifyBounce() {
    const { bounceDirection } = this.y;
    const begins = bounceDirection !== 0 && !this.isBouncing;
    this.isBouncing = bounceDirection !== 0;
    if (begins) this.node.emit(bounceDirection < 0 ? "bounce-top" : "bounce-bottom", this);
  }

  private notifyScrolling() {
    const x = this.x.offset;
    const y = this.y.offset;
    if (x === this.reportedOffset.x && y === this.reportedOffset.y) return;
    this.reportedOffset.x = x;
    this.reportedOffset.y = y;
    this.node.emit("scrolling", this);
  }

  private saveOffset() {
    this.savedOffset.x = this.x.offset;
    this.savedOffset.y = this.y.offset;
  }

  /**
   * Keeps the offset when the size of the content or of the view changes, so that the player can go on
   * reading.
   */
  protected onResized() {
    const { x, y } = this.savedOffset;
    if (this.horizontal) this.x.offset = x;
    if (this.vertical) this.y.offset = y;
    if (this.isMoving) return;
    this.x.settle();
    this.y.settle();
  }
}

function subtractDragDistance(distance: number) {
  return Math.sign(distance) * Math.max(0, Math.abs(distance) - DRAG_DISTANCE);
}
