import type { IncomingMessage, ServerResponse } from "node:http";
import type { Account, Accounts } from "./accounts";
import { getRequestedPort, isEncrypted } from "./client_address";

/** A login that a cookie contains. */
type Login = Pick<Account, "userId" | "token">;

/** Lifetime of a login in seconds. Browsers keep cookies no longer than this. */
const LOGIN_SECONDS = 400 * 24 * 60 * 60;
/** Maximum number of players that a browser remembers besides the latest one. Each takes 75 bytes of its cookie. */
const MAX_OTHERS = 20;
/** Value of the current player's cookie after they have signed out. */
const SIGNED_OUT = "left";
/** The stage Normal 1-3. Players who haven't reached it have only played for minutes, and are forgotten first. */
const PLAYED_STAGE = 220101031;

/** Names of the cookies that servers from before 2027 have set: one for each way to sign in. */
const OLD_NAMES = ["guest", "google", "facebook"];

/**
 * Logins that a browser keeps in cookies, which scripts can't read and other sites can't send: that of the browser's
 * player, and those of others without a sign-in code, who couldn't come back in another way. A cookie's name
 * contains the port, because games at other ports of the same host receive the cookie as well. It also contains the
 * database's ID, so that players keep their logins if the host starts the game with another folder by mistake.
 * Servers from before 2027 also find the current login, because its cookie's name ends in "guest".
 */
export class LoginCookies {
  /** Name of the cookie with the browser's player. */
  private readonly currentName: string;
  /** Name of the cookie with the other players. */
  private readonly othersName: string;
  /** Names of the cookies that contain valid logins. */
  private readonly names = new Set<string>();
  /** Valid logins by user ID. The browser's player comes first, then the others, the latest first. */
  private readonly logins = new Map<number, Login>();
  /** The login of the browser's player. */
  readonly current?: Login;
  /** Whether nobody has played in this browser yet. */
  readonly isFirstVisit: boolean = true;

  constructor(
    private readonly request: IncomingMessage,
    private readonly response: ServerResponse,
    /** Path of the only requests that the cookies are sent with. */
    private readonly path: string,
    private readonly accounts: Accounts,
  ) {
    const prefix = `${getRequestedPort(request)}-${accounts.databaseId}`;
    this.currentName = `${prefix}-guest`;
    this.othersName = `${prefix}-others`;
    if (!isFromGame(request)) return;
    const cookies = new Map(
      request.headers.cookie?.split(/; */).map((each) => each.split("=") as [string, string]),
    );
    for (const name of [this.currentName, ...OLD_NAMES, this.othersName])
      for (const [, id, token] of cookies.get(name)?.matchAll(/(\d+)\.(\w{64,})/g) ?? []) {
        const login = { userId: Number(id), token };
        if (!accounts.isToken(login.userId, token)) continue;
        this.names.add(name);
        if (name.endsWith("guest")) this.current ??= login;
        if (!this.logins.has(login.userId)) this.logins.set(login.userId, login);
      }
    this.isFirstVisit = this.logins.size === 0 && !cookies.has(this.currentName);
  }

  find(userId: number) {
    return this.logins.get(userId);
  }

  /** Returns the players who can continue in this browser without a sign-in code. */
  listPlayers() {
    return [...this.logins.keys()]
      .map((userId) => ({ userId, ...this.accounts.getProfile(userId) }))
      .filter(({ userId, name }) => name && !this.accounts.hasCode(userId));
  }

  /**
   * Makes this the browser's player, or signs them out. Keeps the other players without a sign-in code, and forgets
   * those with one.
   */
  save(login: Login, isSignedIn: boolean) {
    if (!isFromGame(this.request)) return;
    const isGuest = ({ userId }: Login) => !this.accounts.hasCode(userId);
    const hasHardlyPlayed = ({ userId }: Login) => this.accounts.getProfile(userId).stage < PLAYED_STAGE;
    const others = [...this.logins.values()].filter((each) => each.userId !== login.userId && isGuest(each));
    // If all of them have played, the index is -1, which removes the last one.
    while (others.length > MAX_OTHERS) others.splice(others.findLastIndex(hasHardlyPlayed), 1);
    if (!isSignedIn && isGuest(login)) others.unshift(login);
    const join = (logins: Login[]) => logins.map(({ userId, token }) => `${userId}.${token}`).join("-");
    const cookies = new Map([...this.names].map((name) => [name, ""]));
    cookies.set(this.currentName, isSignedIn ? join([login]) : SIGNED_OUT).set(this.othersName, join(others));
    const attributes = `Path=${this.path}; HttpOnly; SameSite=Strict${isEncrypted(this.request) ? "; Secure" : ""}`;
    this.response.setHeader(
      "set-cookie",
      [...cookies]
        .filter(([name, text]) => text || this.names.has(name))
        .map(([name, text]) => `${name}=${text}; Max-Age=${text ? LOGIN_SECONDS : 0}; ${attributes}`),
    );
  }
}

/**
 * Whether the game's own page has sent the request. Other requests can't use or change the cookies. Otherwise a link
 * or an image could sign the player in to an attacker's account, and so could a page at another port of this host,
 * because the browser sends the same cookies with its requests.
 */
function isFromGame({ method, headers: { origin, host } }: IncomingMessage) {
  return method === "POST" && (origin === undefined || origin.endsWith(`//${host}`));
}
