import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { warnOnce } from "./guarded";
import { PaceByAddress } from "./pace";

/** From one address at once: a school behind one router has room, a script that makes guests waits. */
const AT_ONCE = 300;

/** How many new accounts each address may have: so many, and then one a second. */
export class SignUps {
  private readonly pace = new PaceByAddress(TIME_ONE_SEC, AT_ONCE);

  /** False when the address has to wait. */
  take(address?: string) {
    if (this.pace.take(address)) return true;
    warnOnce(
      `${AT_ONCE} new players have come from one address in a short time. More can come from there, one a second:`,
      address ?? "",
    );
    return false;
  }
}
