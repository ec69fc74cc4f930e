import type { IncomingMessage, ServerResponse } from "node:http";
import { isIPv4 } from "node:net";
import { setImmediate as nextEventLoopTurn } from "node:timers/promises";
import type { Account, Accounts } from "./accounts";
import { getClientAddress, isEncrypted } from "./client_address";
import type { WebServer } from "./http";
import { readBody, sendJson } from "./json";
import { AddressRateLimit } from "./rate_limit";
import { SignUpLimit } from "./sign_ups";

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
/** Response to a sign-in code from an address that has sent too many. */
const TOO_MANY_CODES_RESPONSE = { ret: 2 };

/** Maximum burst of sign-in codes from one address, which a whole school class may share. */
const MAX_CODES = 100;
/** Milliseconds until an address may send another code after `MAX_CODES`. */
const CODE_INTERVAL_MS = 3000;

const LOGIN_PATH = "/open/v6/user/LoginByUserIdPasswd";

/**
 * Ways to sign in. A login sends "known" under the method's name, or "new" if the page has no account of that
 * kind yet.
 */
const LOGIN_METHODS = ["guest", "google", "facebook"];

/** Maximum length of an order number, which is stored with the player. */
const MAX_ORDER_LENGTH = 200;

/** Lifetime of the login cookie in seconds. Browsers keep cookies no longer than this. */
const COOKIE_SECONDS = 400 * 24 * 60 * 60;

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
  const signUps = new SignUpLimit();
  const codeLimit = new AddressRateLimit(CODE_INTERVAL_MS, MAX_CODES);
  const purchases = new PurchaseQueue(credit);
  webServer.route(LOGIN_PATH, async (request, response, { searchParams }) => {
    // Testers, and pages loaded before 30 December 2026, send the login in the query string.
    const isPost = request.method === "POST";
    const login = isPost ? new URLSearchParams(await readBody(request)) : searchParams;
    const method = LOGIN_METHODS.find((name) => login.has(name));
    // Ignore codes in the query string, because web servers write it to their logs.
    const code = isPost ? login.get("code") : null;
    if (code !== null && !codeLimit.take(getClientAddress(request)))
      return sendJson(response, TOO_MANY_CODES_RESPONSE);
    // A page whose stored account was lost requests a new one. If the browser's cookie still has the old
    // account, log in with that.
    const cookie = method && login.get(method) === "new" ? readLoginCookie(request, method) : undefined;
    const cookieAccount =
      cookie && accounts.hasAccount(cookie.userId) && accounts.login(cookie.userId, cookie.token);
    const userId = Number(login.get("userId"));
    const password = login.get("password") ?? "";
    const isNew = !cookieAccount && accounts.isWellFormed(userId, password) && !accounts.hasAccount(userId);
    if (isNew && !signUps.take(getClientAddress(request), userId)) {
      // The page repeats the request by itself until it is accepted.
      response.writeHead(429).end();
      return;
    }
    const account =
      cookieAccount || (code === null ? accounts.login(userId, password) : accounts.loginByCode(code));
    if (!account) return sendJson(response, REFUSED_RESPONSE);
    const signInCode = isPost && login.has("newCode") ? accounts.replaceCode(account.userId) : undefined;
    // Wait until the account is on the disk. Otherwise a power cut could lose it, and the next player to sign
    // up with this ID would get it. The same goes for a code, which the player writes down now.
    if (isNew || signInCode) await accounts.flushToDisk();
    // Set the cookie only for the page's own requests. Otherwise a link could log the player in to an
    // attacker's account.
    const isLink = request.headers.accept?.includes("text/html");
    if (method && !isLink) {
      // A page that has lost its accounts logs in as a guest, so that has to be the player of the code, too.
      const methods = code === null ? [method] : [method, "guest"];
      setLoginCookies(methods, cookieAccount ? cookie : account, request, response);
    }
    // ID of a linked account. If it is empty, the game offers to link one.
    const snsId = accounts.hasCode(account.userId) ? String(account.userId) : "";
    const { CONTACT: contact } = process.env;
    const result = {
      ...account,
      jwttoken: account.token,
      userName: "",
      purl: "",
      snsId,
      signInCode,
      contact,
    };
    sendJson(response, { ret: 0, result: { ...result, tcpsrv: getGameServer(request) } });
  });

  webServer.route("/api/gloop/lobby/v1/get_server_info", (request, response, { searchParams }) => {
    const isAuthor = accounts.isAuthor(
      Number(searchParams.get("user_id")),
      searchParams.get("author_code") ?? "",
    );
    sendJson(response, isAuthor ? { ret: 0, game_id: 1, tcpsrv: getGameServer(request) } : REFUSED_RESPONSE);
  });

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
    const paid = isKnown && purchase.order.length <= MAX_ORDER_LENGTH && (await purchases.add(purchase));
    if (!paid) return sendJson(response, REFUSED_RESPONSE);
    // The store deletes the order after a successful response, so save everything first.
    await accounts.flushToDisk();
    sendJson(response, (await hasReceivedAll(purchase.userId)) ? { ret: 0 } : { ret: 0, unheard: true });
  });
}

type LoginCookie = Pick<Account, "userId" | "token">;

/** Returns the account that an earlier login left in the browser's cookie. */
function readLoginCookie(
  { headers: { cookie = "" } }: IncomingMessage,
  method: string,
): LoginCookie | undefined {
  const [, userId, token] = new RegExp(`\\b${method}=(\\d+)\\.(\\w+)`).exec(cookie) ?? [];
  return token ? { userId: Number(userId), token } : undefined;
}

/** Sets a login cookie for each method. Scripts can't read them, and other sites can't send them along. */
function setLoginCookies(
  methods: string[],
  { userId, token }: LoginCookie,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const rules = `Path=${LOGIN_PATH}; Max-Age=${COOKIE_SECONDS}; HttpOnly; SameSite=Strict`;
  const secure = isEncrypted(request) ? "; Secure" : "";
  response.setHeader(
    "set-cookie",
    methods.map((method) => `${method}=${userId}.${token}; ${rules}${secure}`),
  );
}

/**
 * Returns the game server's address as this client reached it. Clients connect encrypted to host names and
 * unencrypted to IP addresses, so a page loaded over http needs an IP address, and one loaded over https a
 * name. An IP address with a trailing dot passes for a name.
 */
function getGameServer(request: IncomingMessage) {
  const isEncryptedRequest = isEncrypted(request);
  const requestedUrl = new URL(`http://${request.headers.host}`);
  const port = Number(requestedUrl.port) || (isEncryptedRequest ? 443 : 80);
  const local = request.socket.localAddress?.replace("::ffff:", "") ?? "";
  const ipAddress = [requestedUrl.hostname, local].find(isIPv4) ?? "127.0.0.1";
  const name = requestedUrl.hostname.replace(/^[\d.]+$/, "$&.");
  return { ip: isEncryptedRequest ? name : ipAddress, port, wsport: port };
}
