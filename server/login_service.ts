import type { IncomingMessage } from "node:http";
import { type AddressInfo, isIPv4 } from "node:net";
import { type LoginFields, type LoginResponse, Refusal } from "#phone_app/login_request";
import type { Accounts } from "./accounts";
import { Browser } from "./browser";
import {
  getAddresses,
  getClientAddress,
  getRequestedPort,
  isEncrypted,
  isLocalAddress,
} from "./client_address";
import type { WebServer } from "./http";
import { readBody, sendJson } from "./json";
import { SignUpLimit } from "./sign_ups";

const LOGIN_PATH = "/open/v6/user/LoginByUserIdPasswd";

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
    // Testers, and pages from older versions, before 30 December 2026, send the login in the query string.
    const parameters =
      request.method === "POST" ? new URLSearchParams(await readBody(request)) : searchParams;
    const fields: LoginFields = Object.fromEntries(parameters);
    const refuse = (refusal: LoginResponse) => sendJson(response, refusal);
    const browser = new Browser(request, response, LOGIN_PATH, accounts);

    // Players sign in with a code, or else with the browser's cookie or a password. Codes have no limit of attempts,
    // because their 69 random bits can't be guessed.
    const { code } = fields;
    const namedId = Number(fields.userId);
    // With "new", the tab's player comes before a named one who hasn't played in this browser.
    const known =
      browser.find(namedId) ??
      (fields.guest === "new" ? browser.findTabLogin(fields.tabPlayerId) : undefined);
    const { userId, token: password } = known ?? { userId: namedId, token: fields.password ?? "" };
    const isNew =
      code === undefined && accounts.isWellFormed(userId, password) && !accounts.hasAccount(userId);
    // Only start as a new player without asking if nobody has played in this browser yet.
    const needsChoice = isNew && !known && fields.guest === "new" && !browser.isFirstVisit;
    // The page repeats a refused request by itself until it is accepted.
    const mustWait = (id: string) => !signUps.take(getClientAddress(request), id);
    if (isNew && !needsChoice && mustWait(String(userId))) return void response.writeHead(429).end();
    const login = () => (code === undefined ? accounts.login(userId, password) : accounts.loginByCode(code));
    const found = needsChoice ? undefined : login();
    if (!found) return refuse({ ret: Refusal.Unknown, players: browser.listPlayers() });

    // Ask before signing out a player with a code, because they can't come back without it. Always ask before following
    // a link, because somebody else may have sent it.
    const lastId = browser.current?.userId;
    const lastNeedsCode = lastId !== undefined && accounts.hasCode(lastId);
    const isOther = found.userId !== lastId;
    // The player with a code stays signed in while players without one play in another tab, or leave it.
    const isOtherTab = isOther && (fields.guest === "new" || fields.leave !== undefined);
    const staying = isOtherTab && lastNeedsCode ? browser.current : undefined;
    const needsAnswer = isOther && !staying && (lastNeedsCode || fields.guest === "link");
    const { name } = accounts.getProfile(found.userId);
    if (fields.guest && needsAnswer && !fields.agreed) {
      const lastName = lastNeedsCode ? accounts.getProfile(lastId).name : undefined;
      return refuse({ ret: Refusal.Question, name, lastName, lastId });
    }

    // A new browser takes space in the store, too. Only count it when it is stored, and by its own ID. Otherwise a script
    // without a player could take the places of all players who wait.
    if (fields.guest && !isNew && browser.isNew && mustWait(browser.id))
      return void response.writeHead(429).end();

    const wantsNewCode = fields.newCode !== undefined;
    const account = wantsNewCode ? accounts.createCode(found.userId) : found;
    if (fields.guest && staying) browser.save(staying, true);
    else if (fields.guest) browser.save(account, !fields.leave);
    // A power cut must lose neither the code, which the player writes down now, nor the new account. Otherwise the next
    // player to sign up with this ID would get it.
    if (isNew || wantsNewCode) await accounts.flushToDisk();

    const result: LoginResponse = {
      ...account,
      name,
      snsId: accounts.hasCode(account.userId) ? String(account.userId) : "",
      address: getSharedAddress(request),
      contact: process.env.CONTACT,
      isRemembered: browser.find(account.userId) !== undefined,
    };
    const gameFields = { jwttoken: account.token, userName: "", purl: "", tcpsrv: getGameServer(request) };
    sendJson(response, { ret: 0, result: { ...result, ...gameFields } });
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
