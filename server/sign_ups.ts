import { clock } from "#engine/clock";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { isThisMachine } from "./callers";

/** From one address in an hour: a school behind one router has room, a script that makes guests waits. */
const MOST = 300;

/** Whoever has such an address has all those that begin alike. */
const homeOf = (address: string) =>
  address.includes(".") ? address : address.split(":").slice(0, 4).join(":");

/** How many new accounts each address may have. */
export class SignUps {
  private readonly counts = new Map<string, number>();
  private hour = 0;

  /** False when the address has to wait. Whoever is on this machine can do anything anyhow. */
  take(address = "") {
    if (isThisMachine(address)) return true;
    const hour = Math.floor(clock.now() / TIME_ONE_HOUR_MSEC);
    if (hour !== this.hour) this.counts.clear();
    this.hour = hour;
    const home = homeOf(address);
    const count = this.counts.get(home) ?? 0;
    if (count >= MOST) return false;
    this.counts.set(home, count + 1);
    return true;
  }
}
