import { net } from "../net";
import { scheduler } from "../scheduler";
import { storage } from "../storage";
import type { Accounts } from "./accounts";
import { answer } from "./answer";
import { phrases } from "./phrases";

/** What a player has agreed to pay for. The number keeps it from counting twice. */
interface Order {
  userId: string;
  product: string;
  extraProduct: string;
  role: string;
  order: string;
}

/** What the services say to an order. */
interface Receipt {
  /** 0 when all is well. */
  ret: number;
  /** The game server's own word of the goods has not reached the player. */
  unheard?: boolean;
}

/** Seconds before each try to send an order; all further ones wait as long as the last. A cut line needs some to heal. */
const PAUSES = [0, 1, 2, 4, 8];
const LAST = PAUSES.length - 1;

const placeOf = (userId: string) => `host_order_${userId}`;

/** Ends the game's waiting, with words for the player where the game has none. */
const tell = (errCode: number, errStr = "") => answer("onPayResponse", { errCode, errStr });

/**
 * The phone's store. Whoever hears nothing of his order may have paid all the same: it is kept and sent until the
 * services have answered, also after the page was loaded anew, and until then nothing else is sold.
 */
export class Store {
  private isBusy = false;

  constructor(private readonly accounts: Accounts) {}

  sell(agree: () => Promise<boolean>, goods: Pick<Order, "product" | "extraProduct" | "role">) {
    if (this.isBusy) return tell(1, phrases().busy);
    return this.alone(async () => {
      if (!(await agree())) return tell(1);
      const order = crypto.getRandomValues(new Uint32Array(4)).join("-");
      await this.deliver({ userId: this.userId, ...goods, order });
    });
  }

  /** Goes on with the order that was open when the page ended. */
  resume() {
    const open = storage.get(placeOf(this.userId));
    if (open && !this.isBusy) return this.alone(() => this.deliver(JSON.parse(open), true));
  }

  private async alone(work: () => Promise<void>) {
    this.isBusy = true;
    try {
      await work();
    } finally {
      this.isBusy = false;
    }
  }

  private get userId() {
    return String(this.accounts.current?.result.userId);
  }

  private async deliver(order: Order, isLate = false) {
    const place = placeOf(order.userId);
    const kept = JSON.stringify(order);
    storage.set(place, kept);
    const authorCode = String(this.accounts.current?.result.authorCode);
    const body = new URLSearchParams({ ...order, authorCode }).toString();
    for (let tried = 0; ; tried++) {
      const pause = PAUSES[Math.min(tried, LAST)];
      if (pause) await new Promise((resolve) => scheduler.once(order, resolve, pause));
      const receipt = await this.send(body);
      if (!receipt) {
        if (tried === LAST) tell(1, phrases().silent);
        continue;
      }
      // The game still offers what he has just paid for, until its own line is back.
      if (receipt.unheard && tried < LAST) continue;
      // Another tab may have sent this one, too, and sold something else since.
      if (storage.get(place) === kept) storage.remove(place);
      if (receipt.ret !== 0) return tell(1, phrases().failed);
      // The game server's own word of the goods went down the line that was cut.
      return tell(0, isLate || tried > 0 ? phrases().late : "");
    }
  }

  /** Nothing when no answer came. */
  private async send(body: string): Promise<Receipt | undefined> {
    try {
      const headers = { "content-type": "application/x-www-form-urlencoded" };
      const address = `${this.accounts.address}open/v6/pay/Purchase`;
      return JSON.parse((await net.send(address, { method: "POST", headers, body })).text);
    } catch {
      return undefined;
    }
  }
}
