import { clock } from "#engine/clock";
import { homeOf, isThisMachine } from "./callers";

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

/** One pace for all who come from the same address: a school, a phone network, or one who plays a crowd. */
export class PaceByAddress {
  private readonly pace = new Pace();

  constructor(
    /** Milliseconds. */
    private readonly pause: number,
    private readonly atOnce: number,
  ) {}

  /**
   * False when the address has to wait. It has a pace of its own towards everybody whom `to` names. Whoever is on this
   * machine can do anything anyhow.
   */
  take(address = "", to = "") {
    const what = `${homeOf(address)} ${to}`;
    return isThisMachine(address) || this.pace.take(what, this.pause, (this.atOnce - 1) * this.pause);
  }
}
