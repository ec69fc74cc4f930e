import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { AddressRateLimit } from "./rate_limit";
import { warnDaily } from "./run_safely";

/**
 * Maximum burst of new accounts from one address: enough for a school behind one router, but not for a script
 * that fills the disk with guests. Each guest takes about 5 KB once it has played.
 */
const MAX_BURST = 300;

/** Minimum and maximum number of milliseconds between a refused sign-up and its repetition. */
const WAIT_MS = { min: 4 * TIME_ONE_SEC, max: TIME_ONE_MIN_MSEC };

/** Limits new accounts and new browsers per address: `MAX_BURST` immediately, then one per second. */
export class SignUpLimit {
  private readonly limit = new AddressRateLimit(TIME_ONE_SEC, MAX_BURST);
  /**
   * The same limit again, for sign-ups that were refused and have waited. Pages wait, but a script that signs
   * up one guest after the other only reaches the first limit, so it can't keep out a school class.
   */
  private readonly limitAfterWait = new AddressRateLimit(TIME_ONE_SEC, MAX_BURST);
  /** Time of the first refusal, by the ID of the user or browser, the oldest first. */
  private readonly refusedAt = new Map<string, number>();

  /** Returns false if the sign-up has to wait. */
  take(address: string | undefined, id: string) {
    if (this.limit.take(address)) return true;
    warnDaily(
      `${MAX_BURST} new accounts or browsers came from one address in a short time. Further ones have to wait for some seconds:`,
      address ?? "",
    );
    return this.hasWaited(id) && this.limitAfterWait.take(address);
  }

  private hasWaited(id: string) {
    const now = clock.steady();
    for (const [oldId, time] of this.refusedAt) {
      if (now - time <= WAIT_MS.max) break;
      this.refusedAt.delete(oldId);
    }
    const refusedAt = this.refusedAt.get(id) ?? now;
    this.refusedAt.set(id, refusedAt);
    return now - refusedAt >= WAIT_MS.min;
  }
}
