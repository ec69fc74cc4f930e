import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { AddressRateLimit } from "./rate_limit";
import { warnOnce } from "./run_safely";

/**
 * Maximum burst of new accounts from one address: enough for a school behind one router, but not for a script
 * that creates guests.
 */
const MAX_BURST = 300;

/** Limits new accounts per address: `MAX_BURST` immediately, then one per second. */
export class SignUpLimit {
  private readonly limit = new AddressRateLimit(TIME_ONE_SEC, MAX_BURST);

  /** Returns false if the address has to wait. */
  take(address?: string) {
    if (this.limit.take(address)) return true;
    warnOnce(
      `${MAX_BURST} new accounts were created from one address in a short time. Further ones are limited to one per second:`,
      address ?? "",
    );
    return false;
  }
}
