import { clock } from "#engine/clock";
import { getAddressKey, isLocalAddress } from "./client_address";

/** A rate limiter: allows each action once per interval, and some more times in a burst. */
export class RateLimit {
  /** Time when each action is due next. */
  private readonly dueTimes = new Map<string, number>();

  /** Returns false if the action comes more than `tolerance` milliseconds before it is due. */
  take(key: string, interval: number, tolerance: number) {
    const now = clock.steady();
    for (const [each, time] of this.dueTimes) if (time <= now) this.dueTimes.delete(each);
    const time = this.dueTimes.get(key) ?? now;
    if (time - now > tolerance) return false;
    this.dueTimes.set(key, time + interval);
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
    private readonly interval: number,
    private readonly burst: number,
  ) {}

  /**
   * Returns false if the address has to wait. There is a separate limit for each receiver `to`, and none for
   * clients on this machine, because they can do anything anyway.
   */
  take(address = "", to = "") {
    const key = `${getAddressKey(address)} ${to}`;
    return isLocalAddress(address) || this.limit.take(key, this.interval, (this.burst - 1) * this.interval);
  }
}
