import { setImmediate as nextEventLoopTurn } from "node:timers/promises";
import type { Accounts } from "./accounts";
import type { WebServer } from "./http";
import { readBody, sendJson } from "./json";
import { serveLogins } from "./login_service";

/** A paid order from the store. */
export interface Purchase {
  userId: number;
  product: string;
  extraProduct: string;
  /** The store's order number. Without one, every request counts as a new order. */
  order?: string;
}

/**
 * Gives the player the purchased items. Returns false if the player or the product doesn't exist, or if it is
 * sold out; the store then has to refund the money.
 */
export type CreditPurchase = (purchase: Purchase) => boolean | Promise<boolean>;

const REFUSED_RESPONSE = { ret: 1 };

/** Maximum length of an order number, which is stored with the player. */
const MAX_ORDER_LENGTH = 200;

/** Credits purchases one at a time, and lets the server handle other clients in between. */
class PurchaseQueue {
  /** Orders that are still to be credited, by user ID of the buyer. */
  private readonly ordersByBuyer = new Map<number, (() => Promise<boolean>)[]>();
  private isServing = false;

  constructor(private readonly credit: CreditPurchase) {}

  add(purchase: Purchase) {
    return new Promise<boolean>((resolve) => {
      const orders = this.ordersByBuyer.get(purchase.userId) ?? [];
      this.ordersByBuyer.set(purchase.userId, orders);
      orders.push(() => {
        const credited = nextEventLoopTurn().then(() => this.credit(purchase));
        resolve(credited);
        return credited;
      });
      if (!this.isServing) void this.creditAll();
    });
  }

  private async creditAll() {
    this.isServing = true;
    for (const [buyer, orders] of this.ordersByBuyer) {
      const next = orders.shift();
      this.ordersByBuyer.delete(buyer);
      // Move the buyer to the end of the map, so that the loop serves the others first.
      if (orders.length > 0) this.ordersByBuyer.set(buyer, orders);
      await next?.().catch(() => {});
    }
    this.isServing = false;
  }
}

/**
 * Serves logins, the address of the game server, and purchases. The response to a purchase tells the store if
 * the player's game connection hasn't received the items yet.
 */
export function serveAccounts(
  webServer: WebServer,
  accounts: Accounts,
  credit: CreditPurchase = () => false,
  hasReceivedAll: (userId: number) => Promise<boolean> = async () => true,
) {
  serveLogins(webServer, accounts);
  const purchases = new PurchaseQueue(credit);
  webServer.route("/open/v6/pay/Purchase", async (request, response) => {
    const order = new URLSearchParams(await readBody(request));
    const getText = (name: string) => order.get(name) ?? "";
    const purchase = {
      userId: Number(getText("userId")),
      product: getText("product"),
      extraProduct: getText("extraProduct"),
      order: getText("order"),
    };
    const isKnown = accounts.isAuthor(purchase.userId, getText("authorCode"));
    const isPaid = isKnown && purchase.order.length <= MAX_ORDER_LENGTH && (await purchases.add(purchase));
    if (!isPaid) return sendJson(response, REFUSED_RESPONSE);
    // The store deletes the order after a successful response, so save everything first.
    await accounts.flushToDisk();
    sendJson(response, (await hasReceivedAll(purchase.userId)) ? { ret: 0 } : { ret: 0, unheard: true });
  });
}
