import type { Motion } from "./motions";

/** One animation on a track. */
export class Playing {
  /** Seconds since it began; past its length it stands at its end, or goes round. */
  time = 0;
  /** Called at the end; of a loop at the end of each round. Not called once something else was played. */
  onComplete: (() => void) | undefined = undefined;
  /** Called with what the animation tells on its way: "hit" is when a blow lands. */
  onEvent: ((name: string) => void) | undefined = undefined;
  /** @internal What it takes over from, and for how long. */
  from: Playing | undefined = undefined;
  /** @internal */ mix = 0;
  /** @internal Seconds to wait before it follows the one before. */
  delay = 0;
  /** @internal When it makes room for what waits. */
  leaves = 0;

  constructor(
    readonly name: string,
    public motion: Motion,
    readonly loop: boolean,
  ) {}

  get done() {
    return !this.loop && this.time >= this.motion.seconds;
  }

  /** Seconds within the round. */
  get moment() {
    const { seconds } = this.motion;
    return this.loop ? this.time % seconds : Math.min(this.time, seconds);
  }
}
