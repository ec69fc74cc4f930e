import { component } from "../component";
import { frameOf, type SpriteFrame } from "../sprite_frame";
import { Visual } from "../visual";

/** One value for all, or each takes its own from between two. */
export type Range = number | readonly [least: number, most: number];

/** What the picture draws, in the coordinates of the node. */
export interface Particle {
  x: number;
  y: number;
  /** Width and height of its picture. */
  size: number;
  angle: number;
  /** 0 to 1. */
  opacity: number;
  speedX: number;
  speedY: number;
  spin: number;
  age: number;
  life: number;
}

/**
 * Throws small pictures about, once in a burst or in a stream. The node tells with "particles-ended" that the last
 * one is gone and no more come.
 */
@component("Particles")
export class Particles extends Visual {
  static override readonly values = [
    "frame",
    "count",
    "rate",
    "life",
    "speed",
    "angle",
    "spread",
    "gravity",
    "size",
    "spin",
    "fade",
    "streaming",
  ];

  readonly kind = "particles";
  /** Those that fly now, the oldest first. */
  readonly alive: Particle[] = [];
  /** How many a burst throws. */
  count = 20;
  /** How many a stream throws in a second. */
  rate = 20;
  /** Seconds. */
  life: Range = [0.6, 1];
  /** Units a second. */
  speed: Range = [200, 500];
  /** The way they fly, in degrees: 0 is to the right, 90 up. */
  angle = 90;
  /** How far to both sides of that way, in all. */
  spread = 360;
  /** Units a second that they get faster downwards each second. */
  gravity = 900;
  size: Range = [16, 28];
  /** Degrees that they turn in a second. */
  spin: Range = 0;
  /** The share of their life, at its end, in which they fade. */
  fade = 0.4;
  /** New ones keep coming. */
  streaming = false;
  /** A test sets it to know what comes. */
  random: () => number = Math.random;
  private readonly spare: Particle[] = [];
  private _frame: SpriteFrame | undefined = undefined;
  private owed = 0;
  private busy = false;

  get frame(): SpriteFrame | undefined {
    return this._frame;
  }

  /** Takes a path too. */
  set frame(value: SpriteFrame | string | undefined) {
    this._frame = typeof value === "string" ? frameOf(value) : value;
    this.redraw();
  }

  /** Throws some at once, from a place of the node. */
  burst(x = 0, y = 0, count = this.count) {
    for (let i = 0; i < count; i++) this.throwOne(x, y);
    this.busy = true;
    this.redraw();
  }

  /** No new ones come; those that fly end by themselves. */
  stop() {
    this.streaming = false;
  }

  /** Takes all away at once. */
  clear() {
    this.stop();
    this.spare.push(...this.alive.splice(0));
    this.redraw();
  }

  override update(seconds: number) {
    this.busy ||= this.streaming;
    if (!this.busy) return;
    this.move(seconds);
    if (this.streaming) this.flow(seconds);
    this.redraw();
    this.busy = this.streaming || this.alive.length > 0;
    if (!this.busy) this.node.emit("particles-ended", this);
  }

  private flow(seconds: number) {
    this.owed += this.rate * seconds;
    for (; this.owed >= 1; this.owed--) this.throwOne(0, 0);
  }

  private move(seconds: number) {
    let kept = 0;
    for (const each of this.alive) {
      each.age += seconds;
      if (each.age >= each.life) {
        this.spare.push(each);
        continue;
      }
      // Half of what is gained in the frame counts already: the arc is the same at any frame rate.
      each.x += each.speedX * seconds;
      each.y += (each.speedY - (this.gravity * seconds) / 2) * seconds;
      each.speedY -= this.gravity * seconds;
      each.angle += each.spin * seconds;
      each.opacity = this.fade > 0 ? Math.min(1, (1 - each.age / each.life) / this.fade) : 1;
      this.alive[kept++] = each;
    }
    this.alive.length = kept;
  }

  private throwOne(x: number, y: number) {
    const one = this.spare.pop() ?? ({} as Particle);
    const way = ((this.angle + (this.random() - 0.5) * this.spread) * Math.PI) / 180;
    const speed = this.pick(this.speed);
    one.x = x;
    one.y = y;
    one.size = this.pick(this.size);
    one.angle = 0;
    one.opacity = 1;
    one.speedX = Math.cos(way) * speed;
    one.speedY = Math.sin(way) * speed;
    one.spin = this.pick(this.spin);
    one.age = 0;
    one.life = this.pick(this.life);
    this.alive.push(one);
  }

  private pick(range: Range) {
    return typeof range === "number" ? range : range[0] + (range[1] - range[0]) * this.random();
  }
}
