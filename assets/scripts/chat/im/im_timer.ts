import { clock } from "#engine/clock";

/** Measures how long ago something started, by key. */
export class IMTimer {
  private readonly starts = new Map<string, number>();

  start(key: string) {
    this.starts.set(key, clock.steady());
  }

  /** Milliseconds since the start; `Infinity` if there was none. */
  get(key: string) {
    const start = this.starts.get(key);
    return start === undefined ? Number.POSITIVE_INFINITY : clock.steady() - start;
  }

  clear() {
    this.starts.clear();
  }
}
