import type { IncomingMessage, ServerResponse } from "node:http";
import type { Account, Accounts } from "./accounts";
import { getRequestedPort, isEncrypted } from "./client_address";

/** A login that a cookie contains. */
type Login = Pick<Account, "userId" | "token">;

/** Lifetime of a login in seconds. Browsers keep cookies no longer than this. */
const LOGIN_SECONDS = 400 * 24 * 60 * 60;
/** Seconds after signing out in which the player can go back without a sign-in code. */
const SIGNED_OUT_SECONDS = 3 * 60;

/** Names of the cookies that servers from before 2027 have set: one for each way to sign in. */
const OLD_NAMES = ["guest", "google", "facebook"];

/**
 * Logins that a browser keeps in cookies, which scripts can't read and other sites can't send. A cookie's name
 * contains the port, because games at other ports of the same host receive the cookie as well. It also contains the
 * database's ID, so that players keep their logins if the host starts the game with another folder by mistake.
 * Servers from before 2027 also find the current login, because its cookie's name ends in "guest".
 */
export class LoginCookies {
  /** Name of the cookie with the browser's player. */
  private readonly currentName: string;
  /** Name of the cookie with the player who has just signed out. */
  private readonly signedOutName: string;
  /** Valid logins, by the cookie's name. */
  private readonly logins = new Map<string, Login>();
  private readonly isFromGame: boolean;

  constructor(
    private readonly request: IncomingMessage,
    private readonly response: ServerResponse,
    /** Path of the only requests that the cookies are sent with. */
    private readonly path: string,
    accounts: Accounts,
  ) {
    const prefix = `${getRequestedPort(request)}-${accounts.databaseId}`;
    this.currentName = `${prefix}-guest`;
    this.signedOutName = `${prefix}-left`;
    this.isFromGame = isFromGame(request);
    if (!this.isFromGame) return;
    const names = [this.currentName, this.signedOutName, ...OLD_NAMES];
    for (const cookie of request.headers.cookie?.split(/; */) ?? []) {
      const [, name = "", id, token = ""] = /^([\w-]+)=(\d+)\.(\w+)$/.exec(cookie) ?? [];
      const userId = Number(id);
      if (names.includes(name) && accounts.isToken(userId, token)) this.logins.set(name, { userId, token });
    }
  }

  /** The login of the browser's player. */
  get current() {
    return this.logins.get(this.currentName);
  }

  /** Returns the browser's player for "guest", or else the login of an older server for this way to sign in. */
  findByMethod(method: string) {
    return (method === "guest" ? this.current : undefined) ?? this.logins.get(method);
  }

  /** Returns the user's login, even if the player has just signed out. */
  find(userId: number) {
    return [...this.logins.values()].find((login) => login.userId === userId);
  }

  signIn(login: Login) {
    this.store(login, this.currentName, LOGIN_SECONDS);
  }

  /** Signs the player out. For a few minutes, `find` still returns the login. */
  signOut(login: Login) {
    this.store(login, this.signedOutName, SIGNED_OUT_SECONDS);
  }

  /** Stores a login in the cookie `name`. Removes the user's other cookies, and that of a player who has signed out. */
  private store({ userId, token }: Login, name: string, seconds: number) {
    if (!this.isFromGame) return;
    const attributes = `Path=${this.path}; HttpOnly; SameSite=Strict${isEncrypted(this.request) ? "; Secure" : ""}`;
    const obsoleteNames = [...this.logins]
      .filter(([each, login]) => each !== name && (login.userId === userId || each === this.signedOutName))
      .map(([each]) => each);
    this.response.setHeader("set-cookie", [
      `${name}=${userId}.${token}; Max-Age=${seconds}; ${attributes}`,
      ...obsoleteNames.map((each) => `${each}=; Max-Age=0; ${attributes}`),
    ]);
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
