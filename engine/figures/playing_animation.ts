import type { Motion } from "./motions";

/** An animation that plays on a track. */
export class PlayingAnimation {
  /** Seconds since the start. After its duration, the animation stays at its end or repeats. */
  time = 0;
  /** Called at the end, or after each cycle of a loop, until another animation replaces this one. */
  onComplete: (() => void) | undefined = undefined;
  /** Called with the animation's events. "hit" is the moment when an attack lands. */
  onEvent: ((name: string) => void) | undefined = undefined;
  /** @internal The previous animation, which blends into this one. */
  previous: PlayingAnimation | undefined = undefined;
  /** @internal Duration of the blend, in seconds. */
  blendSeconds = 0;
  /** @internal Seconds between the end of the previous animation and the start of this one. */
  delaySeconds = 0;
  /** @internal Value of `time` at which this animation ends, if another one is queued after it. */
  endsAt = 0;

  constructor(
    readonly name: string,
    public motion: Motion,
    readonly loop: boolean,
  ) {}

  get isDone() {
    return !this.loop && this.time >= this.motion.seconds;
  }

  /** Seconds within the current cycle. */
  get cycleTime() {
    const { seconds } = this.motion;
    return this.loop ? this.time % seconds : Math.min(this.time, seconds);
  }
}
