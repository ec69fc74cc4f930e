import type { IncomingMessage, ServerResponse } from "node:http";
import type { Account, Accounts } from "./accounts";
import { getRequestedPort, isEncrypted } from "./client_address";

/** A login that a cookie contains. */
type Login = Pick<Account, "userId" | "token">;

/** Lifetime of a login in seconds. Browsers keep cookies no longer than this. */
const LOGIN_SECONDS = 400 * 24 * 60 * 60;
/** How long players can go back after they have signed out, in seconds. */
const LEFT_SECONDS = 3 * 60;

/** Cookies of servers from before 2027: one for each way to sign in. */
const OLD_NAMES = ["guest", "google", "facebook"];

/**
 * The logins that a browser keeps in cookies. Scripts can't read these, and other sites can't send them. Their
 * names contain the port, because games at other ports of the same host receive them as well. They also contain
 * the database's ID, so that players keep their logins if the host starts the game with another folder by mistake.
 * Servers from before 2027 also find the current login, because its name ends in "guest".
 */
export class LoginCookies {
  private readonly currentName: string;
  private readonly leftName: string;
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
    this.leftName = `${prefix}-left`;
    this.isFromGame = isFromGame(request);
    if (!this.isFromGame) return;
    const names = [this.currentName, this.leftName, ...OLD_NAMES];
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

  /** Returns the browser's player for guests, or the login that an older server has stored for this way to sign in. */
  findByMethod(method: string) {
    return (method === "guest" ? this.current : undefined) ?? this.logins.get(method);
  }

  /** Returns the user's login, even if the player has just signed out. */
  find(userId: number) {
    return [...this.logins.values()].find((login) => login.userId === userId);
  }

  signIn(login: Login) {
    this.move(login, this.currentName, LOGIN_SECONDS);
  }

  /** Signs the player out. For a few minutes, `find` still returns the login. */
  signOut(login: Login) {
    this.move(login, this.leftName, LEFT_SECONDS);
  }

  /** Puts a login into the cookie `name`, and removes the user's other cookies and that of the last player. */
  private move({ userId, token }: Login, name: string, seconds: number) {
    if (!this.isFromGame) return;
    const rules = `Path=${this.path}; HttpOnly; SameSite=Strict${isEncrypted(this.request) ? "; Secure" : ""}`;
    const obsoleteNames = [...this.logins]
      .filter(([each, login]) => each !== name && (login.userId === userId || each === this.leftName))
      .map(([each]) => each);
    this.response.setHeader("set-cookie", [
      `${name}=${userId}.${token}; Max-Age=${seconds}; ${rules}`,
      ...obsoleteNames.map((each) => `${each}=; Max-Age=0; ${rules}`),
    ]);
  }
}

/**
 * Whether the game's own page has sent the request. Otherwise a link could log the player in to an attacker's
 * account, and so could a page at another port of this host, whose requests have the same cookies.
 */
function isFromGame({ headers: { accept, origin, host } }: IncomingMessage) {
  const isLink = accept?.includes("text/html");
  return !isLink && (origin === undefined || origin.endsWith(`//${host}`));
}
