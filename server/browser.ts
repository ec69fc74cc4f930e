import { createHash, randomBytes } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import { clock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { Accounts, Login, StoredBrowser } from "./accounts";
import { isEncrypted } from "./client_address";
import { readOlderLogins } from "./older_versions/login_cookies";
import { runSafely } from "./run_safely";

/** Lifetime of the cookie since the last visit: 400 days. Browsers keep cookies no longer than this. */
const MAX_UNUSED_MS = 400 * TIME_ONE_DAY_MSEC;
/** Maximum number of players per browser: enough for three classes that share a computer. */
const MAX_PLAYERS = 100;
/** The stage Normal 1-3. Players who haven't reached it have only played for minutes, and are forgotten first. */
const PLAYED_STAGE = 220101031;

const NEW_BROWSER: StoredBrowser = { currentId: 0, changes: 0, playerIds: [], lastUsed: 0 };

/**
 * The browser that has sent a login. It has a single cookie with a random secret, which scripts can't read and other
 * sites can't send. The store has the rest: who is signed in, and who has played there. Players without a sign-in code
 * can always continue, because they couldn't come back in another way.
 *
 * The cookie also contains the login of the player who is signed in. So a stolen cookie ends with their sign-in code.
 * If the host restores an older copy of the store, the cookie is newer, and decides who is signed in: see `read`.
 */
export class Browser {
  private readonly cookieName: string = "";
  /** The cookie's value, see `parseCookie`. */
  private readonly cookie: string = "";
  /** Undefined if the browser hasn't sent the cookie. It may refuse cookies, so nothing is stored for it. */
  private readonly stored?: StoredBrowser;
  private readonly playerIds: readonly number[] = [];
  /** Whether somebody has played here with an older version, even if they have signed out. */
  private readonly hasOlderLogins: boolean = false;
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
    const cookies = readCookies(request);
    const plainName = `gloops-${accounts.databaseId}`;
    // Pages without https can neither read nor replace a cookie whose name begins with "__Secure-".
    this.cookieName = isEncrypted(request) ? `__Secure-${plainName}` : plainName;
    // With https, the cookie from a time without it still counts.
    const sentCookies = [this.cookieName, plainName].flatMap((name) => cookies.get(name) || []);
    this.cookie = sentCookies[0] ?? randomBytes(16).toString("base64url");
    // Set the cookie before anybody plays, so that two tabs that open at the same time share it.
    if (!cookies.get(this.cookieName)) this.setCookie(this.cookie);

    const browsers = sentCookies.map((cookie) => this.read(cookie));
    this.stored = browsers[0];
    const older = readOlderLogins(request, cookies, accounts);
    this.hasOlderLogins = older.isFound;
    this.playerIds = [...new Set([...browsers, older].flatMap(({ playerIds }) => playerIds))];
    // Pages at other ports of this host can set an older version's cookies. So these only decide who is signed in until
    // somebody has played here since the update.
    this.current = this.stored?.changes ? this.findLogin(this.stored.currentId) : older.current;
  }

  /** Whether nobody has played in this browser yet. Also true if the request can't use cookies. */
  get isFirstVisit() {
    return this.playerIds.length === 0 && !this.hasOlderLogins;
  }

  /** Hash of the cookie's secret, which may be long if a script has sent it. */
  get id() {
    return createHash("sha256").update(parseCookie(this.cookie).secret).digest("base64url");
  }

  /** Whether the next login adds the browser to the store. */
  get isNew() {
    return this.stored?.lastUsed === 0;
  }

  /** Returns the player's login. Players with a sign-in code only have one while they are signed in. */
  find(userId: number) {
    if (userId === this.current?.userId) return this.current;
    const isGuest = this.playerIds.includes(userId) && this.accounts.isGuest(userId);
    return isGuest ? this.findLogin(userId) : undefined;
  }

  /**
   * Returns the login that a tab opens without asking: that of its own player, or of the browser's player in a new tab.
   * Returns undefined if the tab's player has signed out, or needs their sign-in code.
   */
  findTabLogin(tabPlayerId = "") {
    const userId = Number(tabPlayerId);
    // A restored copy may not have the tab's player. Then the tab counts as new.
    const isNewTab = tabPlayerId !== "0" && !this.accounts.hasAccount(userId);
    return isNewTab ? this.current : this.find(userId);
  }

  /** Returns the players who can continue in this browser without a sign-in code, the latest first. */
  listPlayers() {
    return this.playerIds
      .filter((userId) => this.find(userId))
      .map((userId) => ({ userId, profile: this.accounts.getProfile(userId) }))
      .filter(({ profile }) => profile.name)
      .sort((first, second) => second.profile.lastSeen - first.profile.lastSeen)
      .map(({ userId, profile: { name, lastSeen } }) => ({ userId, name, lastSeen }));
  }

  /** Makes this the browser's player, or signs them out. */
  save({ userId, token }: Login, isSignedIn: boolean) {
    if (!this.cookie) return;
    const { secret } = parseCookie(this.cookie);
    const currentId = isSignedIn ? userId : 0;
    const last = this.stored ?? NEW_BROWSER;
    // The first login or logout always counts, because older versions' cookies only matter until then.
    const isChange = last.changes === 0 || currentId !== last.currentId;
    const changes = last.changes + Number(isChange);
    // The clock may have been set back since.
    const isNewDay = Math.abs(clock.now() - last.lastUsed) >= TIME_ONE_DAY_MSEC;
    const lastUsed = isNewDay ? clock.now() : last.lastUsed;
    if (this.stored) this.write(secret, { currentId, changes, playerIds: this.addPlayer(userId), lastUsed });
    // Leave the cookie as it is when a new player starts, because another tab may have replaced it in the meantime.
    if (this.isFirstVisit && this.accounts.isGuest(userId)) return;
    const cookie = [secret, changes, "", ...(isSignedIn ? [userId, token] : [])].join(".");
    if (cookie !== this.cookie || isNewDay) this.setCookie(cookie);
  }

  private get guestIds() {
    return this.playerIds.filter((userId) => this.accounts.isGuest(userId));
  }

  /** Returns a login if the player has no sign-in code, or if the cookie contains their login. */
  private findLogin(userId = 0): Login | undefined {
    const { token } = parseCookie(this.cookie);
    if (this.accounts.isToken(userId, token)) return { userId, token };
    return this.accounts.isGuest(userId) ? this.accounts.createCredentials(userId) : undefined;
  }

  /** Returns the IDs of this player and of all others without a sign-in code. Leaves some out if there are too many. */
  private addPlayer(userId: number) {
    const others = this.guestIds.filter((id) => id !== userId);
    const hasHardlyPlayed = (id: number) => this.accounts.getProfile(id).stage < PLAYED_STAGE;
    // If all of them have played, the index is -1, which removes the last one.
    while (others.length >= MAX_PLAYERS) others.splice(others.findLastIndex(hasHardlyPlayed), 1);
    return [userId, ...others];
  }

  private read(cookie: string): StoredBrowser {
    const { secret, changes, userId, token } = parseCookie(cookie);
    const stored = this.accounts.readBrowser(secret) ?? NEW_BROWSER;
    // Another computer has the same cookie, because its disk was copied, and somebody else plays there. Ask who is
    // playing on this one.
    if (changes > 0 && changes < stored.changes && userId !== stored.currentId)
      return { ...stored, currentId: 0 };
    if (changes <= stored.changes) return stored;
    // The host has restored a copy from before the last change, or the disk was full.
    const currentId = this.accounts.isToken(userId, token) ? userId : 0;
    const playerIds = currentId ? [currentId, ...stored.playerIds] : stored.playerIds;
    return { ...stored, currentId, changes, playerIds };
  }

  private write(secret: string, browser: StoredBrowser) {
    // Don't compare with `stored`, which also has what only the cookie knows after the host has restored a copy.
    if (JSON.stringify(browser) === JSON.stringify(this.accounts.readBrowser(secret))) return;
    // If the disk is full, players can still sign in and out, because the cookie has the change, too.
    runSafely("Saving a browser's players", () => this.accounts.saveBrowser(secret, browser));
  }

  private setCookie(value: string) {
    const attributes = `Max-Age=${MAX_UNUSED_MS / 1000}; Path=${this.path}; HttpOnly; SameSite=Strict`;
    const secure = isEncrypted(this.request) ? "; Secure" : "";
    this.response.setHeader("set-cookie", `${this.cookieName}=${value}; ${attributes}${secure}`);
  }
}

/**
 * Splits a cookie's value. There is only a secret until somebody plays, and no login after they have signed out. The
 * third part is empty, but contained a hash in versions of 2 January 2027.
 */
function parseCookie(value: string) {
  const [secret, changes = "0", , id = "", token = ""] = value.split(".");
  return { secret, changes: Number(changes), userId: Number(id), token };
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
function readCookies({ headers }: IncomingMessage) {
  const pairs = (headers.cookie ?? "").split(/; */).map((cookie) => cookie.split("="));
  // Browsers send the cookies of this path first. Store them last, so that they replace those of other pages.
  return new Map(pairs.reverse().map(([name, value = ""]) => [name, value]));
}
