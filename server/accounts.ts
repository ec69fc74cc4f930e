import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import { clock } from "#engine/clock";
import { unpack } from "#scripts/protocol/message_pack";
import type { PlayerSummary } from "./game/inhabitants/player_summary";
import { createSignInCode, normalizeSignInCode } from "./sign_in_code";
import type { Store } from "./store";

/** Collection in the store with the password hashes, by user ID. */
export const PASSWORDS_COLLECTION = "passwords";
/**
 * Collection in the store with the players' sign-in codes, by user ID, see `Codes`. It also has each user ID by
 * the code's hash, to find the player of a code.
 */
const CODES_COLLECTION = "codes";
/**
 * Collection in the store with the secret that signs passwords, tokens and codes. It never leaves this
 * machine.
 */
export const SECRET_COLLECTION = "world";
/** Key of the secret in its collection. */
export const SECRET_KEY = "key";

/**
 * Collection in the store with each `StoredBrowser`, by the hash of its secret. Unused ones stay: they take 250 bytes
 * each, and a clock that was wrong for an hour would remove them all.
 */
const BROWSERS_COLLECTION = "browsers";

/** Prefix that is signed into author codes. */
const AUTHOR_CODE_PREFIX = "author 2";
/**
 * Prefix in the author codes of pages from an older version, before 26 December 2026, which neither decompress
 * fight reports nor prove their identity to the chat.
 */
const OLD_AUTHOR_CODE_PREFIX = "author";

/** What a browser's players recognize each other by. */
export type Profile = Pick<PlayerSummary, "name" | "stage" | "lastSeen">;

/** A client's credentials after a login. They are valid until the player's sign-in code is replaced. */
export interface Account {
  userId: number;
  /** Accepted instead of the password at later logins. */
  token: string;
  /** Proves to the game server which user the client is. */
  authorCode: string;
}

/** Credentials that sign a player in. */
export type Login = Pick<Account, "userId" | "token">;

/** A browser's entry in the store, see `Browser`. */
export interface StoredBrowser {
  /** ID of the player who is signed in, or 0. */
  currentId: number;
  /** Number of times that `currentId` has changed. */
  changes: number;
  /** IDs of the players who have played in the browser, the latest first. */
  playerIds: number[];
  /** Time in milliseconds, accurate to a day. 0 if the browser isn't stored yet. */
  lastUsed: number;
}

/**
 * A player's sign-in codes. The store has these values in this order, separated by spaces. Older versions have only
 * stored the first one or two.
 */
interface Codes {
  /** Hash of the current code, or "". */
  hash: string;
  /** Time in milliseconds at which a code has last ended all logins, or 0. Older credentials aren't valid. */
  time: number;
  /** Hash of a new code that nobody has used yet, or "". Its first use makes it the current code. */
  newHash: string;
  /** Value that `time` gets when the new code is used. */
  newTime: number;
}

/**
 * Prepares a copy of the database for inspection: the next login can claim the user ID with any password, and
 * credentials issued there aren't valid in the game.
 */
export function prepareInspectionCopy(store: Store, userId: number) {
  store.remove(PASSWORDS_COLLECTION, userId);
  store.remove(SECRET_COLLECTION, SECRET_KEY);
}

/** The players' accounts. An unknown user ID is signed up with the first password that comes with it. */
export class Accounts {
  private readonly key: string;
  /** ID of the database. A restored copy has the same. */
  readonly databaseId: string;

  constructor(private readonly store: Store) {
    const key = store.read(SECRET_COLLECTION, SECRET_KEY);
    this.key = key?.toString() ?? randomBytes(32).toString("hex");
    if (!key) this.save(() => store.put(SECRET_COLLECTION, SECRET_KEY, Buffer.from(this.key)));
    this.databaseId = this.sign("database", "").slice(0, 8);
  }

  hasAccount(userId: number) {
    return this.store.read(PASSWORDS_COLLECTION, userId) !== undefined;
  }

  /** Whether the player exists, and has no sign-in code. */
  isGuest(userId: number) {
    return this.hasAccount(userId) && !this.hasCode(userId);
  }

  /** Whether the user ID and the password have a valid form. */
  isWellFormed(userId: number, password: string) {
    return Number.isSafeInteger(userId) && userId > 0 && password !== "";
  }

  /**
   * Signs in with a password, or with a token in its place. Signs up the user if the ID is unknown. Returns undefined
   * for a wrong password.
   */
  login(userId: number, password: string): Account | undefined {
    if (!this.isWellFormed(userId, password)) return undefined;
    const hash = this.hashPassword(userId, password);
    const storedHash = this.store.read(PASSWORDS_COLLECTION, userId)?.toString();
    const isToken = this.isToken(userId, password);
    if (storedHash === undefined) {
      this.save(() => this.store.put(PASSWORDS_COLLECTION, userId, Buffer.from(hash)));
    } else if (!isToken && !isSameSecret(storedHash, hash)) {
      return undefined;
    }
    // Return the same token. If the host has restored an older copy of the players, a new token would be older, and
    // no longer valid once the host undoes that.
    return this.createCredentials(userId, isToken ? readCodeTime(password) : undefined);
  }

  /** Whether the server has issued this token to the user, and no newer sign-in code has been used since. */
  isToken(userId: number, token: string) {
    return this.isIssued("token", userId, token);
  }

  /** Returns credentials that end with the sign-in code from `codeTime`, by default the player's current one. */
  createCredentials(userId: number, codeTime = this.readCodes(userId).time): Account {
    return {
      userId,
      token: this.issue("token", userId, codeTime),
      authorCode: this.issue(AUTHOR_CODE_PREFIX, userId, codeTime),
    };
  }

  /** Signs in the player of a sign-in code. Returns undefined for a wrong code, and for one that was replaced. */
  loginByCode(code: string): Account | undefined {
    const hash = this.hashCode(code);
    const userId = Number(this.store.read(CODES_COLLECTION, hash));
    const codes = this.readCodes(userId);
    if (hash === codes.newHash) this.useNewCode(userId);
    // Older versions leave replaced codes in the store.
    else if (hash !== codes.hash) return undefined;
    return this.createCredentials(userId);
  }

  /**
   * Creates a sign-in code, which opens the player on any device, and new credentials. The player's previous code,
   * passwords and credentials stay valid until the first login with the new code, because the response that contains
   * it may be lost.
   */
  createCode(userId: number): Account & { signInCode: string } {
    const signInCode = createSignInCode();
    const codes = this.readCodes(userId);
    const newTime = Math.max(clock.now(), codes.time + 1, codes.newTime + 1);
    this.save(() => {
      this.store.remove(CODES_COLLECTION, codes.newHash);
      this.putCodes(userId, { ...codes, newHash: this.hashCode(signInCode), newTime });
    });
    return { ...this.createCredentials(userId, newTime), signInCode };
  }

  /** Creates a sign-in code. Immediately ends the player's previous code, passwords and credentials. */
  replaceCode(userId: number): string {
    const { signInCode } = this.createCode(userId);
    this.loginByCode(signInCode);
    return signInCode;
  }

  /** Whether the player has a sign-in code. A new one only counts once it was used. */
  hasCode(userId: number) {
    return this.readCodes(userId).hash !== "";
  }

  readBrowser(secret: string): StoredBrowser | undefined {
    const text = this.store.read(BROWSERS_COLLECTION, this.sign("browser", secret))?.toString();
    return text === undefined ? undefined : JSON.parse(text);
  }

  saveBrowser(secret: string, browser: StoredBrowser) {
    const text = Buffer.from(JSON.stringify(browser));
    this.save(() => this.store.put(BROWSERS_COLLECTION, this.sign("browser", secret), text));
  }

  /** All values are empty before the player's first game. */
  getProfile(userId: number): Profile {
    const summary = this.store.readSummary(userId);
    const { name = "", stage = 0, lastSeen = 0 } = summary ? (unpack(summary) as Partial<PlayerSummary>) : {};
    return { name, stage, lastSeen };
  }

  /** Whether the author code belongs to the user ID. Codes stay valid when the server restarts. */
  isAuthor(userId: number, authorCode: string) {
    return this.isIssued(AUTHOR_CODE_PREFIX, userId, authorCode) || this.isOldPage(userId, authorCode);
  }

  /** Whether the user's page was loaded before an update that it isn't compatible with. */
  isOldPage(userId: number, authorCode: string) {
    return this.isIssued(OLD_AUTHOR_CODE_PREFIX, userId, authorCode);
  }

  /** Resolves when everything stored so far would survive a power cut. Doesn't block the server. */
  flushToDisk() {
    return this.store.flushToDisk();
  }

  /**
   * Returns a secret that only the server can create for the user. It begins with the time of the player's sign-in
   * code, if there is one, so that it stays valid after the host has restored an older copy of the players.
   */
  private issue(kind: string, userId: number, codeTime: number) {
    return codeTime
      ? `${codeTime.toString(36)}_${this.sign(kind, `${userId} ${codeTime}`)}`
      : this.sign(kind, userId);
  }

  /** Whether the secret was issued to the user with their current sign-in code, or with a later one. */
  private isIssued(kind: string, userId: number, secret: string) {
    // Reading the store takes longer, and a script can send a thousand false secrets in the cookies of one request.
    if (!/^(\w{1,9}_)?[\da-f]{64}$/.test(secret)) return false;
    const codeTime = readCodeTime(secret);
    return (
      codeTime >= this.readCodes(userId).time && isSameSecret(this.issue(kind, userId, codeTime), secret)
    );
  }

  /** Makes the new code the current one, which ends the previous code and all credentials from before `newTime`. */
  private useNewCode(userId: number) {
    const { hash, time, newHash, newTime } = this.readCodes(userId);
    this.save(() => {
      this.store.remove(CODES_COLLECTION, hash);
      this.putCodes(userId, { hash: newHash, time: newTime, newHash: "", newTime: 0 });
      if (newTime === time) return;
      // Replace the password with the new token, which older versions, from before 2027, then accept, too.
      const { token } = this.createCredentials(userId);
      this.store.put(PASSWORDS_COLLECTION, userId, Buffer.from(this.hashPassword(userId, token)));
    });
  }

  private readCodes(userId: number): Codes {
    const text = this.store.read(CODES_COLLECTION, userId)?.toString() ?? "";
    const [hash, time = 0, newHash = "", newTime = 0] = text.split(" ");
    return { hash, time: Number(time), newHash, newTime: Number(newTime) };
  }

  private putCodes(userId: number, { hash, time, newHash, newTime }: Codes) {
    this.store.put(CODES_COLLECTION, userId, Buffer.from(`${hash} ${time} ${newHash} ${newTime}`));
    if (newHash) this.store.put(CODES_COLLECTION, newHash, Buffer.from(String(userId)));
  }

  private hashPassword(userId: number, password: string) {
    return this.sign("password", `${userId} ${password}`);
  }

  private hashCode(code: string) {
    return this.sign("code", normalizeSignInCode(code));
  }

  /** Commits what `write` puts into the store: all of it, or nothing if it fails. */
  private save(write: () => void) {
    try {
      write();
      this.store.commit();
    } catch (error) {
      this.store.rollBack();
      throw error;
    }
  }

  private sign(kind: string, text: string | number) {
    return createHmac("sha256", this.key).update(`${kind} ${text}`).digest("hex");
  }
}

/** Returns the time that a secret begins with, or 0 if it was issued before the player's first sign-in code. */
function readCodeTime(secret: string) {
  const [, time = "0"] = /^([\da-z]{1,9})_/.exec(secret) ?? [];
  return Number.parseInt(time, 36);
}

/** Compares in constant time. An empty secret matches nothing. */
export function isSameSecret(secret: string, candidate: string) {
  const secretBytes = Buffer.from(secret);
  const candidateBytes = Buffer.from(candidate);
  return (
    secret !== "" &&
    secretBytes.length === candidateBytes.length &&
    timingSafeEqual(secretBytes, candidateBytes)
  );
}
