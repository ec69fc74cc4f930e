import { storage, vault } from "#engine/storage";
import type { LoginFields } from "./login_request";

/** Ways to sign in. */
const KINDS = ["guest", "google", "facebook"] as const;

export type AccountKind = (typeof KINDS)[number];

interface StoredAccount {
  userId: number;
  password: string;
  /** Only set by older versions, from before 2027: the token that the game has stored for this account. */
  token?: string;
}

const getStorageKey = (kind: AccountKind) => `host_account_${kind}`;

function readAccount(kind: AccountKind): StoredAccount | undefined {
  const text = vault.get(getStorageKey(kind));
  return text ? JSON.parse(text) : undefined;
}

const createFields = ({ userId, password }: StoredAccount): LoginFields => ({
  guest: "known",
  userId: String(userId),
  password,
});

/**
 * Accounts that the page itself stores, one for each way to sign in, until the service recognizes the browser by its
 * cookie. Versions from before 2027 always stored them.
 */
export class StoredAccounts {
  /** The latest account that the browser can't store. It is lost when the page closes. */
  private unsaved: StoredAccount | undefined;

  /** Whether all accounts can be read. If not, a new one would take the place of the player's own. */
  async canRead() {
    const isLocked = () => KINDS.some((kind) => vault.isLocked(getStorageKey(kind)));
    if (isLocked()) await vault.open();
    return !isLocked();
  }

  /** Returns the fields that sign in with the account for `kind`. */
  find(kind: AccountKind): LoginFields | undefined {
    const account = readAccount(kind);
    return account && createFields(account);
  }

  /** Returns the fields that name a player to the service. Without a password, the cookie proves their identity. */
  identify(userId = 0): LoginFields {
    const account = [this.unsaved, ...KINDS.map(readAccount)].find((each) => each?.userId === userId);
    return account ? createFields(account) : { guest: "known", userId: String(userId) };
  }

  /** Returns the way to sign in whose account has this token of an older version. */
  findKind(token: string) {
    return KINDS.find((kind) => readAccount(kind)?.token === token);
  }

  /** Returns whether the browser can store the account. Pages without https can't encrypt it, so they don't store it. */
  async add(kind: AccountKind, account: StoredAccount) {
    const canStore = Boolean(crypto.subtle) && !storage.isForbidden;
    if (canStore) await vault.set(getStorageKey(kind), JSON.stringify(account));
    else this.unsaved = account;
    return canStore;
  }

  async remove(userId = 0) {
    if (this.unsaved?.userId === userId) this.unsaved = undefined;
    for (const kind of KINDS)
      if (readAccount(kind)?.userId === userId) await vault.set(getStorageKey(kind), "");
  }
}
