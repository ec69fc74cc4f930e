import type { IncomingMessage } from "node:http";
import { type AddressInfo, isIPv4 } from "node:net";
import type { Accounts } from "./accounts";
import {
  getAddresses,
  getClientAddress,
  getRequestedPort,
  isEncrypted,
  isLocalAddress,
} from "./client_address";
import type { WebServer } from "./http";
import { readBody, sendJson } from "./json";
import { LoginCookies } from "./login_cookies";
import { AddressRateLimit } from "./rate_limit";
import { SignUpLimit } from "./sign_ups";

/** Why a login is refused. Clients know these numbers. */
enum Refusal {
  /** The password or sign-in code is wrong, or the login has ended. */
  Unknown = 1,
  TooManyCodes = 2,
  /** The login is valid, but the browser has another player. That one has to sign out first. */
  OtherPlayer = 3,
}

/** Maximum burst of sign-in codes from one address, which a whole school class may share. */
const MAX_CODES = 100;
/** Milliseconds until an address may send another code after `MAX_CODES`. */
const CODE_INTERVAL_MS = 3000;

const LOGIN_PATH = "/open/v6/user/LoginByUserIdPasswd";

/**
 * Ways to sign in. A login sends "known" under the method's name, or "new" if the page has no account. Pages from
 * before 2027 use all of them.
 */
const LOGIN_METHODS = ["guest", "google", "facebook"];

/** Serves logins and the address of the game server. */
export function serveLogins(webServer: WebServer, accounts: Accounts) {
  const signUps = new SignUpLimit();
  const codeLimit = new AddressRateLimit(CODE_INTERVAL_MS, MAX_CODES);

  /** Returns the address at which other devices find the game, even if the page was opened at 127.0.0.1. */
  function getSharedAddress(request: IncomingMessage) {
    const { host, hostname } = new URL(`http://${request.headers.host}`);
    if (!isLocalAddress(hostname)) return `http${isEncrypted(request) ? "s" : ""}://${host}/`;
    const [address] = getAddresses((webServer.server.address() as AddressInfo).address);
    return `http://${address}:${getRequestedPort(request)}/`;
  }

  webServer.route(LOGIN_PATH, async (request, response, { searchParams }) => {
    const isPost = request.method === "POST";
    // Testers, and pages loaded before 30 December 2026, send the login in the query string.
    const login = isPost ? new URLSearchParams(await readBody(request)) : searchParams;
    const method = LOGIN_METHODS.find((name) => login.has(name));
    const cookies = new LoginCookies(request, response, LOGIN_PATH, accounts);
    const address = getClientAddress(request);

    // Ignore codes in the query string, because web servers write it to their logs.
    const code = isPost ? login.get("code") : null;
    // Pages that don't know their player, or no longer do, request a new one. Prefer the browser's player.
    const browserPlayer = method && login.get(method) === "new" ? cookies.findByMethod(method) : undefined;
    const known = cookies.find(Number(login.get("userId"))) ?? browserPlayer;
    const userId = known?.userId ?? Number(login.get("userId"));
    const password = known?.token ?? login.get("password") ?? "";
    const isNew = code === null && accounts.isWellFormed(userId, password) && !accounts.hasAccount(userId);
    if (isNew && !signUps.take(address, userId)) {
      // The page repeats the request by itself until it is accepted.
      response.writeHead(429).end();
      return;
    }
    const found = code === null ? accounts.login(userId, password) : accounts.loginByCode(code);
    // Don't limit the codes of the browser's own player, because the page uses each new one.
    const isGuess = code !== null && !cookies.find(Number(found?.userId));
    if (isGuess && !codeLimit.take(address)) return sendJson(response, { ret: Refusal.TooManyCodes });
    if (!found) return sendJson(response, { ret: Refusal.Unknown });
    // The browser's player has to sign out first, because they may need a code to come back. A stored password may
    // replace the login of an older server, because the page has stored the password of that player, too.
    const last = code === null ? cookies.current : cookies.findByMethod("guest");
    if (method && last && last.userId !== found.userId)
      return sendJson(response, { ret: Refusal.OtherPlayer });

    // Players who sign out need a code, because nothing else opens them again. They stay signed in until the page
    // has shown the code, and repeats the request with it.
    const isLeaving = isPost && login.has("leave");
    const needsCode = isPost && (login.has("newCode") || (isLeaving && !accounts.hasCode(found.userId)));
    const account = needsCode ? accounts.createCode(found.userId) : found;
    // Wait until the account is on the disk. Otherwise a power cut could lose it, and the next player to sign
    // up with this ID would get it. The same goes for a code, which the player writes down now.
    if (isNew || needsCode) await accounts.flushToDisk();
    if (method && isLeaving && !needsCode) cookies.signOut(account);
    else if (method) cookies.signIn(account);
    const result = {
      ...account,
      jwttoken: account.token,
      userName: "",
      purl: "",
      // ID of a linked account. If it is empty, the game offers to link one.
      snsId: accounts.hasCode(account.userId) ? String(account.userId) : "",
      address: getSharedAddress(request),
      contact: process.env.CONTACT,
      // Whether the browser has sent this login by itself, so that the page can forget a stored account.
      isRemembered: cookies.find(account.userId) !== undefined,
      tcpsrv: getGameServer(request),
    };
    sendJson(response, { ret: 0, result });
  });

  webServer.route("/api/gloop/lobby/v1/get_server_info", (request, response, { searchParams }) => {
    const isAuthor = accounts.isAuthor(
      Number(searchParams.get("user_id")),
      searchParams.get("author_code") ?? "",
    );
    sendJson(
      response,
      isAuthor ? { ret: 0, game_id: 1, tcpsrv: getGameServer(request) } : { ret: Refusal.Unknown },
    );
  });
}

/**
 * Returns the game server's address as this client reached it. Clients connect encrypted to host names and
 * unencrypted to IP addresses, so a page loaded over http needs an IP address, and one loaded over https a
 * name. An IP address with a trailing dot passes for a name.
 */
function getGameServer(request: IncomingMessage) {
  const { hostname } = new URL(`http://${request.headers.host}`);
  const port = getRequestedPort(request);
  const local = request.socket.localAddress?.replace("::ffff:", "") ?? "";
  const ipAddress = [hostname, local].find(isIPv4) ?? "127.0.0.1";
  const name = hostname.replace(/^[\d.]+$/, "$&.");
  return { ip: isEncrypted(request) ? name : ipAddress, port, wsport: port };
}
