import { randomBytes } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { type Accounts, type Login, readCodeTime, type StoredBrowser } from "./accounts";
import { isEncrypted } from "./client_address";
import { readOlderLogins } from "./older_versions/login_cookies";
import { runSafely } from "./run_safely";

/** Time until an unused browser is forgotten: 400 days. Browsers keep cookies no longer than this. */
export const MAX_UNUSED_MS = 400 * TIME_ONE_DAY_MSEC;
/** Maximum number of players per browser: enough for three classes that share a computer. */
const MAX_PLAYERS = 100;
/** The stage Normal 1-3. Players who haven't reached it have only played for minutes, and are forgotten first. */
const PLAYED_STAGE = 220101031;

/**
 * The browser that has sent a login. It has a single cookie with a random secret, which scripts can't read and other
 * sites can't send. The store has the rest: who is signed in, and who has played there. Players without a sign-in code
 * can always continue, because they couldn't come back in another way.
 *
 * While a player with a sign-in code is signed in, the cookie also contains their login. So a stolen cookie ends with
 * the code, and an older copy of the store that the host restores can't sign them in after they have signed out.
 */
export class Browser {
  /** The cookie's value: the secret, and in some cases a user ID and a token, with dots in between. */
  private readonly cookie: string = "";
  /** Undefined if the browser hasn't sent the cookie. It may refuse cookies, so nothing is stored for it. */
  private readonly stored?: StoredBrowser;
  private readonly playerIds: readonly number[] = [];
  private readonly olderMarks: readonly string[] = [];
  /** The login of the player who is signed in. */
  readonly current?: Login;

  constructor(
    private readonly request: IncomingMessage,
    private readonly response: ServerResponse,
    /** Path of the only requests that the cookie is sent with. */
    private readonly path: string,
    private readonly accounts: Accounts,
  ) {
    if (!isFromGame(request)) return;
    const cookies = parseCookies(request);
    // With https, the cookie from a time without it still counts.
    const [name, plainName] = [isEncrypted(request), false].map((isSecure) => this.getCookieName(isSecure));
    const sentCookies = [name, plainName].flatMap((each) => cookies.get(each) ?? []);
    this.cookie = sentCookies[0] ?? randomBytes(16).toString("base64url");
    // Set the cookie before anybody plays, so that two tabs that open at the same time share it.
    if (!cookies.has(name)) this.setCookie(this.cookie);

    const browsers = sentCookies.map((cookie) => this.read(cookie));
    this.stored = browsers[0];
    const older = readOlderLogins(request, cookies, accounts, this.stored?.olderMarks);
    this.olderMarks = older?.marks ?? this.stored?.olderMarks ?? [];
    this.playerIds = [...new Set([older ?? [], browsers].flat().flatMap(({ playerIds }) => playerIds))];
    this.current = older ? older.current : this.findLogin(this.stored?.currentId);
  }

  /** Whether nobody has played in this browser yet. Also true if the request can't use cookies. */
  get isFirstVisit() {
    return this.playerIds.length === 0 && this.olderMarks.length === 0;
  }

  /** Whether the next login adds the browser to the store. */
  get isNew() {
    return this.stored?.lastUsed === 0;
  }

  /** Returns the player's login. Players with a sign-in code only have one while they are signed in. */
  find(userId: number) {
    if (userId === this.current?.userId) return this.current;
    return this.guestIds.includes(userId) ? this.findLogin(userId) : undefined;
  }

  /** Returns the players who can continue in this browser without a sign-in code, the latest first. */
  listPlayers() {
    return this.guestIds
      .map((userId) => ({ userId, profile: this.accounts.getProfile(userId) }))
      .filter(({ profile }) => profile.name)
      .sort((first, second) => second.profile.lastSeen - first.profile.lastSeen)
      .map(({ userId, profile: { name, lastSeen } }) => ({ userId, name, lastSeen }));
  }

  /** Makes this the browser's player, or signs them out. */
  save({ userId, token }: Login, isSignedIn: boolean) {
    if (!this.cookie) return;
    const now = clock.now();
    const { lastUsed = 0 } = this.stored ?? {};
    const isDue = now >= lastUsed + TIME_ONE_DAY_MSEC;
    const [secret] = this.cookie.split(".");
    if (this.stored)
      this.write(secret, {
        currentId: isSignedIn ? userId : 0,
        playerIds: this.putFirst(userId),
        lastUsed: isDue ? now : lastUsed,
        olderMarks: [...this.olderMarks],
      });
    // A token contains a time if the player has a sign-in code, or has just got one.
    const needsLogin = isSignedIn && (this.accounts.hasCode(userId) || readCodeTime(token) > 0);
    const cookie = needsLogin ? `${secret}.${userId}.${token}` : secret;
    // Renew the cookie every day. Don't repeat a new one, because another tab may have replaced it in the meantime.
    if (cookie !== this.cookie || (lastUsed > 0 && isDue)) this.setCookie(cookie);
  }

  private get guestIds() {
    return this.playerIds.filter((userId) => this.accounts.isGuest(userId));
  }

  /** Returns a login if the player has no sign-in code, or if the cookie contains their login. */
  private findLogin(userId = 0): Login | undefined {
    const [, , token = ""] = this.cookie.split(".");
    if (this.accounts.isToken(userId, token)) return { userId, token };
    return this.accounts.isGuest(userId) ? this.accounts.createCredentials(userId) : undefined;
  }

  /** Returns the IDs of the browser's players, with this one in front. Forgets some if there are too many. */
  private putFirst(userId: number) {
    const others = this.playerIds.filter((id) => id !== userId);
    const hasHardlyPlayed = (id: number) => this.accounts.getProfile(id).stage < PLAYED_STAGE;
    // If all of them have played, the index is -1, which removes the last one.
    while (others.length >= MAX_PLAYERS) others.splice(others.findLastIndex(hasHardlyPlayed), 1);
    return [userId, ...others];
  }

  private read(cookie: string): StoredBrowser {
    const [secret, id, token = ""] = cookie.split(".");
    const stored = this.accounts.readBrowser(secret);
    if (stored) return stored;
    // The host may have restored a copy from before the player came to this browser.
    const currentId = this.accounts.isToken(Number(id), token) ? Number(id) : 0;
    return { currentId, playerIds: currentId ? [currentId] : [], lastUsed: 0, olderMarks: [] };
  }

  private write(secret: string, browser: StoredBrowser) {
    if (JSON.stringify(browser) === JSON.stringify(this.stored)) return;
    const write = () => this.accounts.saveBrowser(secret, browser);
    // On a full disk, players can still sign in. But nobody may believe that they have signed out if they haven't.
    if (this.current && this.current.userId !== browser.currentId) write();
    else runSafely("Saving a browser's players", write);
  }

  /** Pages without https can neither read nor replace a cookie whose name begins with "__Secure-". */
  private getCookieName(isSecure: boolean) {
    return `${isSecure ? "__Secure-" : ""}gloops-${this.accounts.databaseId}`;
  }

  private setCookie(value: string) {
    const isSecure = isEncrypted(this.request);
    const attributes = `Max-Age=${MAX_UNUSED_MS / 1000}; Path=${this.path}; HttpOnly; SameSite=Strict`;
    const cookie = `${this.getCookieName(isSecure)}=${value}; ${attributes}${isSecure ? "; Secure" : ""}`;
    this.response.setHeader("set-cookie", cookie);
  }
}

/**
 * Whether the game's own page has sent the request. Other requests can't use or change the cookie. Otherwise a link or
 * an image could sign the player in to an attacker's account, and so could a page at another port of this host, because
 * the browser sends the same cookie with its requests.
 */
function isFromGame({ method, headers: { origin, host } }: IncomingMessage) {
  return method === "POST" && (origin === undefined || origin.endsWith(`//${host}`));
}

/** Returns the request's cookies, by name. */
function parseCookies({ headers }: IncomingMessage) {
  const pairs = (headers.cookie ?? "").split(/; */).map((cookie) => cookie.split("="));
  // Browsers send the cookies of this path first. Store them last, so that they replace those of other pages.
  return new Map(pairs.reverse().map(([name, value = ""]) => [name, value]));
}
