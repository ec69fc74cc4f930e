import { net } from "#engine/net";
import { scheduler } from "#engine/scheduler";
import { storage } from "#engine/storage";
import type { Accounts } from "./accounts";
import { callGame } from "./call_game";
import { getPhrases } from "./phrases";

/** What a player has agreed to pay for. The order number prevents a second charge. */
interface Order {
  userId: string;
  product: string;
  extraProduct: string;
  role: string;
  order: string;
}

/** The server's response to an order. */
interface Receipt {
  /** 0 if successful. */
  ret: number;
  /** Whether the game server's message about the bought items hasn't reached the player yet. */
  unheard?: boolean;
}

/**
 * Seconds to wait before each attempt to send an order, so that the connection can recover. Further attempts
 * use the last value.
 */
const RETRY_DELAYS_SECONDS = [0, 1, 2, 4, 8];
const LAST_DELAY_INDEX = RETRY_DELAYS_SECONDS.length - 1;

const getStorageKey = (userId: string) => `host_order_${userId}`;

/** Reports the result to the game. `errStr` is a text for the player, if the game has none of its own. */
const reportResult = (errCode: number, errStr = "") => callGame("onPayResponse", { errCode, errStr });

/**
 * The phone's store. An order without a response may have been paid all the same, so it is stored and sent
 * until the server responds, even after a reload. Until then, nothing else can be bought.
 */
export class Store {
  private isBusy = false;

  constructor(private readonly accounts: Accounts) {}

  sell(agree: () => Promise<number>, goods: Pick<Order, "product" | "extraProduct" | "role">) {
    if (this.isBusy) return reportResult(1, getPhrases().orderPending);
    return this.runExclusively(async () => {
      if (!(await agree())) return reportResult(1);
      const order = crypto.getRandomValues(new Uint32Array(4)).join("-");
      await this.completeOrder({ userId: this.userId, ...goods, order });
    });
  }

  /** Continues the order that was unfinished when the page was closed. */
  resume() {
    const pendingOrder = storage.get(getStorageKey(this.userId));
    if (pendingOrder && !this.isBusy)
      return this.runExclusively(() => this.completeOrder(JSON.parse(pendingOrder)));
  }

  private async runExclusively(work: () => Promise<void>) {
    this.isBusy = true;
    try {
      await work();
    } finally {
      this.isBusy = false;
    }
  }

  private get userId() {
    return String(this.accounts.current?.userId);
  }

  private async completeOrder(order: Order) {
    const key = getStorageKey(order.userId);
    const orderText = JSON.stringify(order);
    storage.set(key, orderText);
    for (let attempt = 0; ; attempt++) {
      const delay = RETRY_DELAYS_SECONDS[Math.min(attempt, LAST_DELAY_INDEX)];
      if (delay) await new Promise((resolve) => scheduler.once(order, resolve, delay));
      const receipt = await this.sendOrder(order);
      if (!receipt) {
        if (attempt === LAST_DELAY_INDEX) reportResult(1, getPhrases().noResponse);
        continue;
      }
      // Retry a few times until the game has reconnected, because the server only then sends the message
      // about the items.
      if (receipt.unheard && attempt < LAST_DELAY_INDEX) continue;
      // Only remove this order: another tab may also have sent it, and started a new one since.
      if (storage.get(key) === orderText) storage.remove(key);
      // Report a success without a text, because the game shows the items itself, after the next login if the
      // connection was lost.
      return receipt.ret === 0 ? reportResult(0) : reportResult(1, getPhrases().failed);
    }
  }

  /** Returns undefined if there was no response. */
  private async sendOrder(order: Order): Promise<Receipt | undefined> {
    // Use the latest author code, because a new sign-in code ends the previous one.
    const authorCode = String(this.accounts.current?.authorCode);
    const body = new URLSearchParams({ ...order, authorCode }).toString();
    try {
      const headers = { "content-type": "application/x-www-form-urlencoded" };
      const address = `${this.accounts.baseAddress}open/v6/pay/Purchase`;
      return JSON.parse((await net.send(address, { method: "POST", headers, body })).text);
    } catch {
      return undefined;
    }
  }
}
