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
import { SignUpLimit } from "./sign_ups";

/** Why a login is refused. Clients know these numbers. */
enum Refusal {
  /** The password or sign-in code is wrong, or the login has ended. */
  Unknown = 1,
  /** The login is valid, but the browser has another player, who has to sign out first. */
  OtherPlayer = 3,
}

const LOGIN_PATH = "/open/v6/user/LoginByUserIdPasswd";

/**
 * Ways to sign in. A login has a field with the method's name: "known" if the page names its player, or "new" if it
 * doesn't know one. Pages from 2027 on always send "guest", except to find a cookie of an older server. Without such
 * a field, a login changes no cookies.
 */
const LOGIN_METHODS = ["guest", "google", "facebook"];

/** Serves logins and the address of the game server. */
export function serveLogins(webServer: WebServer, accounts: Accounts) {
  const signUps = new SignUpLimit();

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
    const fields = isPost ? new URLSearchParams(await readBody(request)) : searchParams;
    const method = LOGIN_METHODS.find((name) => fields.has(name));
    const cookies = new LoginCookies(request, response, LOGIN_PATH, accounts);

    // Players sign in with a code, or else with a password or cookie. Codes have no limit of attempts, because their 69
    // random bits can't be guessed.
    const code = fields.get("code");
    const { userId, password } = readCredentials(fields, method, cookies);
    const isNew = code === null && accounts.isWellFormed(userId, password) && !accounts.hasAccount(userId);
    if (isNew && !signUps.take(getClientAddress(request), userId)) {
      // The page repeats the request by itself until it is accepted.
      response.writeHead(429).end();
      return;
    }
    const found = code === null ? accounts.login(userId, password) : accounts.loginByCode(code);
    if (!found) return sendJson(response, { ret: Refusal.Unknown });

    // The browser's player has to sign out first, because they may need a code to come back. The player of an older
    // server's cookie only has to do so before a login by code. Otherwise this device has stored both accounts, and
    // keeps them.
    const browserPlayer = code === null ? cookies.current : cookies.findByMethod("guest");
    if (method && browserPlayer && browserPlayer.userId !== found.userId)
      return sendJson(response, { ret: Refusal.OtherPlayer });

    // Players without a code can't sign out yet, because nothing else opens them again. Create a code instead. Once
    // the page shows it, the page repeats the request with that code.
    const wantsSignOut = isPost && fields.has("leave");
    const wantsNewCode = isPost && fields.has("newCode");
    const needsNewCode = wantsNewCode || (wantsSignOut && !accounts.hasCode(found.userId));
    const account = needsNewCode ? accounts.createCode(found.userId) : found;
    // Wait until a new account is on the disk. Otherwise a power cut could lose it, and the next player to sign up
    // with this ID would get the account. Wait for a new code, too, because the player writes it down now.
    if (isNew || needsNewCode) await accounts.flushToDisk();
    if (method && wantsSignOut && !needsNewCode) cookies.signOut(account);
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
      // Whether the browser has sent a cookie of this player. The page then removes the account that it has stored.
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
 * Returns the user ID to sign in, and their password or a cookie's token. If the page requests a new player, the
 * browser's player comes first, because the page may have lost its own.
 */
function readCredentials(fields: URLSearchParams, method: string | undefined, cookies: LoginCookies) {
  const userId = Number(fields.get("userId"));
  const browserPlayer = method && fields.get(method) === "new" ? cookies.findByMethod(method) : undefined;
  const login = cookies.find(userId) ?? browserPlayer;
  return login
    ? { userId: login.userId, password: login.token }
    : { userId, password: fields.get("password") ?? "" };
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
