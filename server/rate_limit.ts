import { clock } from "#engine/clock";
import { addressKey, isLocalAddress } from "./client_address";

/** A rate limiter: allows each action once per interval, and some more times in a burst. */
export class RateLimit {
  /** Time when each action is due next. */
  private readonly due = new Map<string, number>();

  /** Returns false if the action comes more than `ahead` milliseconds before it is due. */
  take(what: string, pause: number, ahead: number) {
    const now = clock.steady();
    for (const [each, time] of this.due) if (time <= now) this.due.delete(each);
    const time = this.due.get(what) ?? now;
    if (time - now > ahead) return false;
    this.due.set(what, time + pause);
    return true;
  }
}

/**
 * One rate limit for all clients behind the same address: a school, a phone network, or a person with many
 * accounts.
 */
export class AddressRateLimit {
  private readonly limit = new RateLimit();

  constructor(
    /** Milliseconds between two actions. */
    private readonly pause: number,
    private readonly burst: number,
  ) {}

  /**
   * Returns false if the address has to wait. It has a separate limit for each `to`. Clients on this machine
   * have none, because they can do anything anyway.
   */
  take(address = "", to = "") {
    const what = `${addressKey(address)} ${to}`;
    return isLocalAddress(address) || this.limit.take(what, this.pause, (this.burst - 1) * this.pause);
  }
}
