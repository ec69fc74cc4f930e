import type { IncomingMessage, ServerResponse } from "node:http";
import { isIPv4 } from "node:net";
import { setImmediate as othersAreHeard } from "node:timers/promises";
import type { Account, Accounts } from "./accounts";
import { isEncrypted, machineOf } from "./callers";
import type { Port } from "./http";
import { answerJson, readBody } from "./json";
import { SignUps } from "./sign_ups";

/** What a player paid for in the store. */
export interface Purchase {
  userId: number;
  product: string;
  extraProduct: string;
  /** The store's number of the order; stores that give none have every order taken for a new one. */
  order?: string;
}

/**
 * Gives the player what was paid for. False when he can't have it: there is no such player or product, or it is sold out.
 * Then the store has to give the money back.
 */
export type CreditPurchase = (purchase: Purchase) => boolean | Promise<boolean>;

const REFUSED = { ret: 1 };

const LOGIN_PATH = "/open/v6/user/LoginByUserIdPasswd";

/** Whose accounts the page makes up. A login names one of them, with "new" where the page knows no account. */
const WAYS = ["guest", "google", "facebook"];

/** Signs in the number of an order, which is kept with the player. */
const LONGEST_ORDER = 200;

/** Seconds. Browsers keep nothing for longer. */
const PASS_LIFE = 400 * 24 * 60 * 60;

/** Credits one purchase after the other, and hears others in between. */
class PurchaseQueue {
  /** Each buyer stands here once, with all that he has bought. */
  private readonly buyers = new Map<number, (() => Promise<boolean>)[]>();
  private isServing = false;

  constructor(private readonly credit: CreditPurchase) {}

  add(purchase: Purchase) {
    return new Promise<boolean>((resolve) => {
      const orders = this.buyers.get(purchase.userId) ?? [];
      this.buyers.set(purchase.userId, orders);
      orders.push(() => {
        const credited = othersAreHeard().then(() => this.credit(purchase));
        resolve(credited);
        return credited;
      });
      if (!this.isServing) void this.serve();
    });
  }

  private async serve() {
    this.isServing = true;
    for (const [buyer, orders] of this.buyers) {
      const next = orders.shift();
      this.buyers.delete(buyer);
      // He goes to the end, and this comes to him again.
      if (orders.length > 0) this.buyers.set(buyer, orders);
      await next?.().catch(() => {});
    }
    this.isServing = false;
  }
}

/**
 * Signs players in, shows them the way to the game server, and takes the store's word for what they paid. The store tells
 * those of their goods who have not heard of them in the game.
 */
export function serveAccounts(
  port: Port,
  accounts: Accounts,
  credit: CreditPurchase = () => false,
  hasHeard: (userId: number) => Promise<boolean> = async () => true,
) {
  const signUps = new SignUps();
  const purchases = new PurchaseQueue(credit);
  port.route(LOGIN_PATH, async (request, response, { searchParams }) => {
    // Those of testers come in the address, and so do those of pages from before 30 December 2026.
    const login = request.method === "POST" ? new URLSearchParams(await readBody(request)) : searchParams;
    const way = WAYS.find((name) => login.has(name));
    // Not every browser keeps an account for its page, which then makes up another one for the same player.
    const pass = way && login.get(way) === "new" ? passIn(request, way) : undefined;
    const known = pass && accounts.knows(pass.userId) && accounts.login(pass.userId, pass.token);
    const userId = Number(login.get("userId"));
    const password = login.get("password") ?? "";
    const isNew = !known && accounts.isPossible(userId, password) && !accounts.knows(userId);
    if (isNew && !signUps.take(machineOf(request))) {
      // The client asks again by itself, as on a line that is down.
      response.writeHead(429).end();
      return;
    }
    const account = known || accounts.login(userId, password);
    if (!account) return answerJson(response, REFUSED);
    // An account that is not there after a power cut belongs to whoever signs up then.
    if (isNew) await accounts.reachDisk();
    // A page only asks. Whoever comes by a link may have it from somebody who wants him to play with his account.
    const isLink = request.headers.accept?.includes("text/html");
    if (way && !isLink) leavePass(way, known ? pass : account, request, response);
    const result = { ...account, jwttoken: account.token, userName: "", purl: "", snsId: "" };
    answerJson(response, { ret: 0, result: { ...result, tcpsrv: gameServerFor(request) } });
  });

  port.route("/api/gloop/lobby/v1/get_server_info", (request, response, { searchParams }) => {
    const known = accounts.isAuthor(
      Number(searchParams.get("user_id")),
      searchParams.get("author_code") ?? "",
    );
    answerJson(response, known ? { ret: 0, game_id: 1, tcpsrv: gameServerFor(request) } : REFUSED);
  });

  port.route("/open/v6/pay/Purchase", async (request, response) => {
    const order = new URLSearchParams(await readBody(request));
    const textOf = (name: string) => order.get(name) ?? "";
    const purchase = {
      userId: Number(textOf("userId")),
      product: textOf("product"),
      extraProduct: textOf("extraProduct"),
      order: textOf("order"),
    };
    const isKnown = accounts.isAuthor(purchase.userId, textOf("authorCode"));
    const paid = isKnown && purchase.order.length <= LONGEST_ORDER && (await purchases.add(purchase));
    if (!paid) return answerJson(response, REFUSED);
    // The store forgets the order once it hears that all is well.
    await accounts.reachDisk();
    answerJson(response, (await hasHeard(purchase.userId)) ? { ret: 0 } : { ret: 0, unheard: true });
  });
}

type Pass = Pick<Account, "userId" | "token">;

/** What an earlier login has left with the browser. */
function passIn({ headers: { cookie = "" } }: IncomingMessage, way: string): Pass | undefined {
  const [, userId, token] = new RegExp(`\\b${way}=(\\d+)\\.(\\w+)`).exec(cookie) ?? [];
  return token ? { userId: Number(userId), token } : undefined;
}

/** No script gets to read it, and no page of others can send it along. */
function leavePass(way: string, { userId, token }: Pass, request: IncomingMessage, response: ServerResponse) {
  const rules = `Path=${LOGIN_PATH}; Max-Age=${PASS_LIFE}; HttpOnly; SameSite=Strict`;
  const secure = isEncrypted(request) ? "; Secure" : "";
  response.setHeader("set-cookie", `${way}=${userId}.${token}; ${rules}${secure}`);
}

/**
 * The address through which this client came. Clients open names encrypted, and numbers not: a page that came
 * unencrypted needs a number, and any other one a name, for which a number with a dot behind it passes.
 */
function gameServerFor(request: IncomingMessage) {
  const byHttps = isEncrypted(request);
  const asked = new URL(`http://${request.headers.host}`);
  const port = Number(asked.port) || (byHttps ? 443 : 80);
  const local = request.socket.localAddress?.replace("::ffff:", "") ?? "";
  const number = [asked.hostname, local].find(isIPv4) ?? "127.0.0.1";
  const name = asked.hostname.replace(/^[\d.]+$/, "$&.");
  return { ip: byHttps ? name : number, port, wsport: port };
}
