import { component } from "../component";
import { getFrame, type SpriteFrame } from "../sprite_frame";
import { Visual } from "../visual";

/** One value for all particles, or a range from which each gets a random value. */
export type Range = number | readonly [min: number, max: number];

/** A particle as it is drawn, in the node's coordinates. */
export interface Particle {
  x: number;
  y: number;
  /** Width of the image. Its height follows from its proportions. */
  size: number;
  angle: number;
  /** 0 to 1. */
  opacity: number;
  speedX: number;
  speedY: number;
  spin: number;
  ageSeconds: number;
  life: number;
}

/**
 * Emits small images, as a single burst or as a stream. The node emits "particles-ended" when the last one
 * has disappeared and no more will come.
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
  /** Current particles, oldest first. */
  readonly liveParticles: Particle[] = [];
  /** Number of particles in a burst. */
  count = 20;
  /** Number of particles per second in a stream. */
  rate = 20;
  /** Lifetime in seconds. */
  life: Range = [0.6, 1];
  /** Initial speed in units per second. */
  speed: Range = [200, 500];
  /** Direction in degrees: 0 is right, 90 is up. */
  angle = 90;
  /** Total angle, in degrees, by which directions vary around `angle`. */
  spread = 360;
  /** Downward acceleration, in units per second squared. */
  gravity = 900;
  size: Range = [16, 28];
  /** Rotation in degrees per second. */
  spin: Range = 0;
  /** Share of the lifetime, at its end, in which particles fade out. */
  fade = 0.4;
  /** Whether new particles keep coming. */
  streaming = false;
  /** Source of random numbers. Tests replace it, to get known values. */
  random: () => number = Math.random;
  private readonly unusedParticles: Particle[] = [];
  private _frame: SpriteFrame | undefined = undefined;
  private pendingCount = 0;
  private isActive = false;

  get frame(): SpriteFrame | undefined {
    return this._frame;
  }

  /** Image of the particles. Also accepts a path. */
  set frame(value: SpriteFrame | string | undefined) {
    this._frame = typeof value === "string" ? getFrame(value) : value;
    this.redraw();
  }

  /** Emits several particles immediately, from a point of the node. */
  burst(x = 0, y = 0, count = this.count) {
    for (let i = 0; i < count; i++) this.emitParticle(x, y);
    this.isActive = true;
    this.redraw();
  }

  /** Stops emitting. Current particles end by themselves. */
  stop() {
    this.streaming = false;
  }

  /** Stops emitting, and removes all particles immediately. */
  clear() {
    this.stop();
    this.unusedParticles.push(...this.liveParticles.splice(0));
    this.redraw();
  }

  override update(seconds: number) {
    this.isActive ||= this.streaming;
    if (!this.isActive) return;
    this.moveParticles(seconds);
    if (this.streaming) this.emitStream(seconds);
    this.redraw();
    this.isActive = this.streaming || this.liveParticles.length > 0;
    if (!this.isActive) this.node.emit("particles-ended", this);
  }

  private emitStream(seconds: number) {
    this.pendingCount += this.rate * seconds;
    for (; this.pendingCount >= 1; this.pendingCount--) this.emitParticle(0, 0);
  }

  private moveParticles(seconds: number) {
    let aliveCount = 0;
    for (const particle of this.liveParticles) {
      particle.ageSeconds += seconds;
      if (particle.ageSeconds >= particle.life) {
        this.unusedParticles.push(particle);
        continue;
      }
      // Count half of the speed gained in this frame, so that the arc is the same at any frame rate.
      particle.x += particle.speedX * seconds;
      particle.y += (particle.speedY - (this.gravity * seconds) / 2) * seconds;
      particle.speedY -= this.gravity * seconds;
      particle.angle += particle.spin * seconds;
      particle.opacity =
        this.fade > 0 ? Math.min(1, (1 - particle.ageSeconds / particle.life) / this.fade) : 1;
      this.liveParticles[aliveCount++] = particle;
    }
    this.liveParticles.length = aliveCount;
  }

  private emitParticle(x: number, y: number) {
    const particle = this.unusedParticles.pop() ?? ({} as Particle);
    const direction = ((this.angle + (this.random() - 0.5) * this.spread) * Math.PI) / 180;
    const speed = this.pickFromRange(this.speed);
    particle.x = x;
    particle.y = y;
    particle.size = this.pickFromRange(this.size);
    particle.angle = 0;
    particle.opacity = 1;
    particle.speedX = Math.cos(direction) * speed;
    particle.speedY = Math.sin(direction) * speed;
    particle.spin = this.pickFromRange(this.spin);
    particle.ageSeconds = 0;
    particle.life = this.pickFromRange(this.life);
    this.liveParticles.push(particle);
  }

  private pickFromRange(range: Range) {
    return typeof range === "number" ? range : range[0] + (range[1] - range[0]) * this.random();
  }
}
