import { clock } from "#engine/clock";

/** Measures how long ago something started, by key. */
export class IMTimer {
  private readonly startTimes = new Map<string, number>();

  start(key: string) {
    this.startTimes.set(key, clock.steady());
  }

  /** Milliseconds since the start; `Infinity` if there was none. */
  get(key: string) {
    const start = this.startTimes.get(key);
    return start === undefined ? Number.POSITIVE_INFINITY : clock.steady() - start;
  }

  clear() {
    this.startTimes.clear();
  }
}
