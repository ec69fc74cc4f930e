import { clock } from "#engine/clock";

/** Lets everybody do a thing again and again with a pause in between, and some times more at once. */
export class Pace {
  /** When the next time is due for whoever keeps to the pause. */
  private readonly due = new Map<string, number>();

  /** False when it comes too early: more than `ahead` milliseconds before it is due. */
  take(what: string, pause: number, ahead: number) {
    const now = clock.steady();
    for (const [each, time] of this.due) if (time <= now) this.due.delete(each);
    const time = this.due.get(what) ?? now;
    if (time - now > ahead) return false;
    this.due.set(what, time + pause);
    return true;
  }
}
