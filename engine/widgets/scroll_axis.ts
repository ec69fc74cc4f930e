import type { ScrollView } from "./scroll_view";

/** Exponential rate, per second, at which a list slows down after it was released. */
const DECELERATION_RATE = 2.6;
/** Speed in units per second below which the list stops. */
const MIN_SPEED = 18;
const MAX_SPEED = 9000;
/** Speed, in units per second, above which a touch only stops the list, and presses nothing. */
const CATCH_SPEED = 150;
/** Share of the finger's movement that the content follows beyond its end. */
const OVERSCROLL_SHARE = 0.45;
/** Seconds over which the finger's speed is averaged. */
const SPEED_AVERAGE_SECONDS = 0.03;

/**
 * Movement of a scroll view in one direction. The offset is the distance scrolled: 0 shows the start of the
 * content (its top or left end), `limit` the end.
 */
export class ScrollAxis {
  speed = 0;
  /**
   * End of the content at which it turns back in this frame: -1 for the start, 1 for the end, otherwise 0.
   */
  bounceDirection = 0;
  private pulledDistance = 0;
  private from = 0;
  private to = 0;
  private passedSeconds = 0;
  /** Duration in seconds of the current animated scroll; 0 if there is none. */
  private durationSeconds = 0;

  constructor(
    private readonly view: ScrollView,
    private readonly isVertical: boolean,
  ) {}

  get limit() {
    const { content } = this.view;
    const view = content?.parent;
    if (!view) return 0;
    const room = this.isVertical
      ? content.height * Math.abs(content.scaleY) - view.height
      : content.width * Math.abs(content.scaleX) - view.width;
    return Math.max(0, room);
  }

  get offset() {
    const { content } = this.view;
    if (!content) return 0;
    return this.isVertical ? content.y - this.origin : this.origin - content.x;
  }

  set offset(value: number) {
    const { content } = this.view;
    if (!content) return;
    if (this.isVertical) content.y = this.origin + value;
    else content.x = this.origin - value;
  }

  /** Distance beyond an end: negative at the start, positive at the end. */
  get excess() {
    const { offset } = this;
    return offset < 0 ? offset : Math.max(0, offset - this.limit);
  }

  get canMove() {
    return this.isEnabled && this.limit > 0;
  }

  get isFast() {
    return this.isEnabled && (Math.abs(this.speed) > CATCH_SPEED || this.excess !== 0);
  }

  /** Target of the current animated scroll, otherwise the current offset. */
  get goal() {
    return this.durationSeconds > 0 ? this.to : this.offset;
  }

  clamp(offset: number) {
    return Math.max(0, Math.min(this.limit, offset));
  }

  stop() {
    this.speed = 0;
    this.pulledDistance = 0;
    this.durationSeconds = 0;
  }

  /** Stops, and moves the content back between its ends immediately. */
  settle() {
    this.stop();
    if (!this.isEnabled) return;
    const clamped = this.clamp(this.offset);
    if (clamped !== this.offset) this.offset = clamped;
  }

  /** Follows the finger, with resistance beyond an end. */
  pull(distance: number) {
    if (!this.canMove) return;
    this.pulledDistance += distance;
    this.offset += distance * (this.excess * distance > 0 ? OVERSCROLL_SHARE : 1);
    if (!this.view.elastic && this.excess !== 0) this.offset = this.clamp(this.offset);
  }

  /** Updates the speed from the finger's movement in this frame. */
  updateSpeed(seconds: number) {
    if (seconds <= 0) return;
    const now = this.pulledDistance / seconds;
    const weight = this.speed === 0 ? 1 : 1 - Math.exp(-seconds / SPEED_AVERAGE_SECONDS);
    this.speed = Math.max(-MAX_SPEED, Math.min(MAX_SPEED, this.speed + (now - this.speed) * weight));
    this.pulledDistance = 0;
  }

  /** Called when the finger was lifted. Its movement earlier in this frame still counts towards the speed. */
  release(seconds: number) {
    if (this.pulledDistance !== 0) this.updateSpeed(seconds);
    if (!this.view.inertia || this.excess !== 0) this.speed = 0;
  }

  /** Scrolls to an offset, clamped to the content. With 0 seconds it jumps there. */
  scrollTo(offset: number, seconds: number) {
    if (!this.isEnabled) return;
    this.stop();
    this.from = this.offset;
    this.to = this.clamp(offset);
    this.passedSeconds = 0;
    this.durationSeconds = seconds;
    if (seconds <= 0) this.offset = this.to;
  }

  /** Continues the movement without a finger. Returns whether the content is still moving. */
  step(seconds: number): boolean {
    this.bounceDirection = 0;
    if (!this.isEnabled) return false;
    if (this.durationSeconds > 0) return this.stepScroll(seconds);
    const { excess } = this;
    if (excess !== 0) return this.returnToEnd(excess, seconds);
    if (Math.abs(this.speed) < MIN_SPEED) {
      this.speed = 0;
      return false;
    }
    const decay = Math.exp(-DECELERATION_RATE * seconds);
    this.offset += (this.speed * (1 - decay)) / DECELERATION_RATE;
    this.speed *= decay;
    const beyond = this.excess;
    if (beyond === 0) return true;
    // Turn back exactly at the end of the content, however long the frame was.
    this.offset -= beyond;
    return this.returnToEnd(0, Math.min(seconds, beyond / this.speed));
  }

  private stepScroll(seconds: number) {
    this.passedSeconds += seconds;
    if (this.passedSeconds >= this.durationSeconds - 1e-9) {
      this.durationSeconds = 0;
      this.offset = this.to;
      return false;
    }
    const left = 1 - this.passedSeconds / this.durationSeconds;
    this.offset = this.to + (this.from - this.to) * left ** 3;
    return true;
  }

  /** Moves the content back from beyond an end, with a damped spring that doesn't overshoot. */
  private returnToEnd(excess: number, seconds: number) {
    const { elastic, bounceDuration } = this.view;
    if (elastic) this.bounceDirection = Math.sign(excess || this.speed);
    if (!elastic || bounceDuration <= 0) {
      this.settle();
      return false;
    }
    const rate = 7 / bounceDuration;
    const push = this.speed + rate * excess;
    const decay = Math.exp(-rate * seconds);
    const next = (excess + push * seconds) * decay;
    this.speed = (this.speed - rate * push * seconds) * decay;
    this.offset += next - excess;
    if (Math.abs(next) >= 0.5 || Math.abs(this.speed) >= MIN_SPEED) return true;
    this.settle();
    return false;
  }

  private get isEnabled() {
    return this.isVertical ? this.view.vertical : this.view.horizontal;
  }

  /** Position of the content at offset 0. */
  private get origin() {
    const { content } = this.view;
    const view = content?.parent;
    if (!view) return 0;
    if (this.isVertical)
      return (1 - view.anchorY) * view.height - (1 - content.anchorY) * content.height * content.scaleY;
    return -view.anchorX * view.width + content.anchorX * content.width * content.scaleX;
  }
}
