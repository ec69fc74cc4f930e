import { createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import type { Store } from "./store";

/** Of the store: marks of the passwords by user id. */
const PASSWORDS = "passwords";
/** What they are made with, which never leaves this machine. */
const [WORLD, KEY] = ["world", "key"];

/**
 * What author codes are made with. Pages from before reports of fights came compressed, and the chat asked who speaks,
 * hold codes of the older kind. Needed as long as a host may come from a version before 26 December 2026.
 */
const [AUTHOR, OLD_AUTHOR] = ["author 2", "author"];

/** What a client gets when it signs in. */
export interface Account {
  userId: number;
  /** Signs in again. */
  token: string;
  /** Shows the game server who it talks to. */
  authorCode: string;
}

/** Takes over what was kept elsewhere. */
export function adoptAccounts(store: Store, key: string, passwords: Record<string, string>) {
  store.put(WORLD, KEY, Buffer.from(key));
  for (const [userId, mark] of Object.entries(passwords)) store.put(PASSWORDS, userId, Buffer.from(mark));
}

/** For a copy that somebody looks into: the id belongs to whoever comes first, and no login there counts in the game. */
export function openCopy(store: Store, userId: number) {
  store.drop(PASSWORDS, userId);
  store.drop(WORLD, KEY);
}

/** The players' accounts. An unknown user id signs up with the password that comes first. */
export class Accounts {
  private readonly key: string;

  constructor(private readonly store: Store) {
    const key = store.see(WORLD, KEY);
    this.key = key?.toString() ?? randomBytes(32).toString("hex");
    if (!key) this.keep(WORLD, KEY, this.key);
  }

  knows(userId: number) {
    return this.store.see(PASSWORDS, userId) !== undefined;
  }

  /** Whether somebody could have such an account. */
  isPossible(userId: number, password: string) {
    return Number.isSafeInteger(userId) && userId > 0 && password !== "";
  }

  /** Nothing for a wrong password. The token is as good as one. */
  login(userId: number, password: string): Account | undefined {
    if (!this.isPossible(userId, password)) return undefined;
    const mark = this.sign("password", `${userId} ${password}`);
    const token = this.sign("token", userId);
    const known = this.store.see(PASSWORDS, userId)?.toString();
    if (known === undefined) {
      this.keep(PASSWORDS, userId, mark);
    } else if (!isSame(known, mark) && !isSame(token, password)) {
      return undefined;
    }
    return { userId, token, authorCode: this.sign(AUTHOR, userId) };
  }

  /** Whether a client that names a user id is that user. Holds over restarts of the services. */
  isAuthor(userId: number, authorCode: string) {
    return isSame(this.sign(AUTHOR, userId), authorCode) || this.isOldPage(userId, authorCode);
  }

  /** Whether the user's page was loaded before an update that it can't play with. */
  isOldPage(userId: number, authorCode: string) {
    return isSame(this.sign(OLD_AUTHOR, userId), authorCode);
  }

  /** Until all that was kept outlives a power cut. Others are served meanwhile. */
  reachDisk() {
    return this.store.reachDisk();
  }

  private keep(shelf: string, key: string | number, text: string) {
    try {
      this.store.put(shelf, key, Buffer.from(text));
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

/** Takes as long for a wrong secret as for the right one. Nobody gets in where none is known. */
export function isSame(secret: string, claim: string) {
  const [known, claimed] = [Buffer.from(secret), Buffer.from(claim)];
  return secret !== "" && known.length === claimed.length && timingSafeEqual(known, claimed);
}
