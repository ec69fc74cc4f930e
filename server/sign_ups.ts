import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { isThisMachine } from "./callers";
import { warnOnce } from "./guarded";
import { Pace } from "./pace";

/** From one address at once: a school behind one router has room, a script that makes guests waits. */
const AT_ONCE = 300;

/** Milliseconds from then on, until there is room for one more. */
const PAUSE = 5 * TIME_ONE_SEC;

/** Whoever has such an address has all those that begin alike. */
const homeOf = (address: string) =>
  address.includes(".") ? address : address.split(":").slice(0, 4).join(":");

/** How many new accounts each address may have. */
export class SignUps {
  private readonly pace = new Pace();

  /** False when the address has to wait. Whoever is on this machine can do anything anyhow. */
  take(address = "") {
    if (isThisMachine(address)) return true;
    if (this.pace.take(homeOf(address), PAUSE, (AT_ONCE - 1) * PAUSE)) return true;
    warnOnce(
      `${AT_ONCE} new players have come from one address in a short time. More can come from there, one every ${PAUSE / TIME_ONE_SEC} s:`,
      address,
    );
    return false;
  }
}
