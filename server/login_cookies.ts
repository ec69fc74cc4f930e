import type { IncomingMessage, ServerResponse } from "node:http";
import type { Account, Accounts, Profile } from "./accounts";
import { getRequestedPort, isEncrypted } from "./client_address";

/** A login that a cookie contains. */
type Login = Pick<Account, "userId" | "token">;

/** Lifetime of a login in seconds. Browsers keep cookies no longer than this. */
const LOGIN_SECONDS = 400 * 24 * 60 * 60;
/** Maximum number of players that a browser remembers besides the latest one. Each takes 110 bytes of a request. */
const MAX_OTHERS = 20;
/** Value of the current player's cookie after they have signed out. */
const SIGNED_OUT = "left";
/** Value of that cookie if another player has signed in since, at another port of the game. */
const REPLACED = "moved";
/** The stage Normal 1-3. Players who haven't reached it have only played for minutes, and are forgotten first. */
const PLAYED_STAGE = 220101031;

/** Names of the cookies that older versions, from before 2027, have set: one for each way to sign in. */
const OLD_NAMES = ["guest", "google", "facebook"];

/**
 * Logins that a browser keeps in cookies, which scripts can't read and other sites can't send: that of the browser's
 * player, and those of all guests, who have no sign-in code and couldn't come back in another way. Each guest has a
 * cookie of their own. Otherwise the responses to two tabs could overwrite each other's guests.
 *
 * A cookie's name contains the port, because games at other ports of the same host receive the cookie as well. It also
 * contains the database's ID, so that players keep their logins if the host starts the game with another folder by
 * mistake. Older versions also find the current login, because its cookie's name ends in "guest".
 */
export class LoginCookies {
  /** Beginning of the names of this game's cookies. A guest's ID follows. */
  private readonly prefix: string;
  /** Name of the cookie with the browser's player. */
  private readonly currentName: string;
  /** IDs of the browser's players at other ports of the game, or NaN, by the name of their cookie. */
  private readonly otherPlayers = new Map<string, number>();
  /** Valid logins, by the name that their cookie has at this port. */
  private readonly logins = new Map<string, Login>();
  /** The names that these cookies really have. Those from another port contain that one. */
  private readonly sentNames = new Map<string, string>();
  /** Players without a sign-in code, the latest first. */
  private readonly guests: (Profile & { login: Login })[] = [];
  /** The login of the browser's player. */
  readonly current?: Login;
  /** Whether nobody has played in this browser yet. Also true if the request can't use cookies. */
  readonly isFirstVisit: boolean = true;

  constructor(
    private readonly request: IncomingMessage,
    private readonly response: ServerResponse,
    /** Path of the only requests that the cookies are sent with. */
    private readonly path: string,
    private readonly accounts: Accounts,
  ) {
    this.prefix = `${getRequestedPort(request)}-${accounts.databaseId}-`;
    this.currentName = `${this.prefix}guest`;
    if (!isFromGame(request)) return;
    const cookies = new Map<string, string>();
    // Browsers send the cookies of this path first. Store them last, so that they replace those of other pages.
    for (const cookie of request.headers.cookie?.split(/; */).reverse() ?? []) {
      const [name, value = ""] = cookie.split("=");
      cookies.set(name, value);
    }
    for (const [sentName, value] of cookies) {
      const name = sentName.replace(/^\d+(?=-)/, String(getRequestedPort(request)));
      const [id, token = ""] = value.split(".");
      if (name === this.currentName && name !== sentName) this.otherPlayers.set(sentName, Number(id));
      // If the host has moved the game to this port, the logins of other ports count where this port has none.
      if (name !== sentName && (this.logins.has(name) || cookies.get(name) === SIGNED_OUT)) continue;
      if (name === this.currentName) this.isFirstVisit = false;
      const isOwn = [this.currentName, this.prefix + id, ...OLD_NAMES].includes(name);
      if (!isOwn || !accounts.isToken(Number(id), token)) continue;
      this.logins.set(name, { userId: Number(id), token });
      this.sentNames.set(name, sentName);
    }
    if (this.logins.size > 0) this.isFirstVisit = false;
    this.current = this.logins.get(this.currentName) ?? this.logins.get("guest");
    const loginsById = new Map([...this.logins.values()].map((login) => [login.userId, login]));
    this.guests = [...loginsById.values()]
      .filter(({ userId }) => !accounts.hasCode(userId))
      .map((login) => ({ login, ...accounts.getProfile(login.userId) }))
      .sort((first, second) => second.lastSeen - first.lastSeen);
  }

  /** Returns the player's login. Players with a sign-in code only have one while they are the browser's player. */
  find(userId: number) {
    return [this.current, ...this.guests.map(({ login }) => login)].find((login) => login?.userId === userId);
  }

  /** Returns the players who can continue in this browser without a sign-in code. */
  listPlayers() {
    return this.guests
      .filter(({ name }) => name)
      .map(({ login, name, lastSeen }) => ({ userId: login.userId, name, lastSeen }));
  }

  /** Makes this the browser's player, or signs them out. */
  save(login: Login, isSignedIn: boolean) {
    if (!isFromGame(this.request)) return;
    const others = this.guests.filter((guest) => guest.login.userId !== login.userId);
    // If all of them have played, the index is -1, which removes the last one.
    while (others.length > MAX_OTHERS) {
      const index = others.findLastIndex(({ stage }) => stage < PLAYED_STAGE);
      others.splice(index, 1);
    }
    const newLogins = new Map(others.map((guest) => [this.prefix + guest.login.userId, guest.login]));
    if (!this.accounts.hasCode(login.userId)) newLogins.set(this.prefix + login.userId, login);
    if (isSignedIn) newLogins.set(this.currentName, login);

    const attributes = `Path=${this.path}; HttpOnly; SameSite=Strict${isEncrypted(this.request) ? "; Secure" : ""}`;
    const names = new Set([this.currentName, ...newLogins.keys(), ...this.logins.keys()]);
    // End the logins of other players at the other ports, too. Otherwise the next move of the game would open them
    // again. These cookies are never `Secure`, because pages without https could neither see nor replace them.
    const ended = [...this.otherPlayers.keys()].filter(
      (name) => !isSignedIn || this.otherPlayers.get(name) !== login.userId,
    );
    const state = `${isSignedIn ? REPLACED : SIGNED_OUT}; Max-Age=${LOGIN_SECONDS}; ${attributes.replace("; Secure", "")}`;
    this.response.setHeader("set-cookie", [
      ...ended.map((name) => `${name}=${state}`),
      ...[...names]
        // Leave out unchanged cookies, because some web servers refuse a response with long headers.
        .filter((name) => name === this.currentName || newLogins.get(name) !== this.logins.get(name))
        .map((name) => {
          const { userId, token } = newLogins.get(name) ?? {};
          const text = token ? `${userId}.${token}` : name === this.currentName ? SIGNED_OUT : "";
          if (!text) return `${this.sentNames.get(name) ?? name}=; Max-Age=0; ${attributes}`;
          return `${name}=${text}; Max-Age=${LOGIN_SECONDS}; ${attributes}`;
        }),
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
