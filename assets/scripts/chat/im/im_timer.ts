import { clock } from "#engine/clock";

/** How long ago something last began, by key. */
export class IMTimer {
  private readonly starts = new Map<string, number>();

  start(key: string) {
    this.starts.set(key, clock.steady());
  }

  /** Milliseconds; longer than anything for what never began. */
  get(key: string) {
    const start = this.starts.get(key);
    return start === undefined ? Number.POSITIVE_INFINITY : clock.steady() - start;
  }

  clear() {
    this.starts.clear();
  }
}
