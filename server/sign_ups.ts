import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { warnOnce } from "./guarded";
import { PaceByAddress } from "./pace";

/**
 * Maximum burst of new accounts from one address: enough for a school behind one router, but not for a script
 * that creates guests.
 */
const AT_ONCE = 300;

/** Limits new accounts per address: `AT_ONCE` immediately, then one per second. */
export class SignUps {
  private readonly pace = new PaceByAddress(TIME_ONE_SEC, AT_ONCE);

  /** Returns false if the address has to wait. */
  take(address?: string) {
    if (this.pace.take(address)) return true;
    warnOnce(
      `${AT_ONCE} new accounts were created from one address in a short time. Further ones are limited to one per second:`,
      address ?? "",
    );
    return false;
  }
}
