import { storage, vault } from "../storage";
import { sendPatiently } from "./send_patiently";

/** Response to a login. Empty if the account service couldn't be reached; without a user ID if it refused. */
export interface LoginResult {
  userId?: number;
  /**
   * Reason for the refusal: 1 for a wrong password or sign-in code, 2 for too many sign-in codes, 4 if another
   * player of this device already signs in this way.
   */
  ret?: number;
  token?: string;
  authorCode?: string;
  /** New code that opens the player on any device. Only in the response to `link`. */
  signInCode?: string;
  /** How players reach the host of the game, if the host has told it. */
  contact?: string;
  /** There is an account on this device that can't be decrypted now. */
  unreadable?: true;
  [field: string]: unknown;
}

/** Ways to sign in, with the game's names for them. */
const LOGIN_KINDS = { guest: "device", google: "google", facebook: "fb" };

export type AccountKind = keyof typeof LOGIN_KINDS;

interface Account {
  userId: number;
  password: string;
  token?: string;
}

const UNKNOWN_ACCOUNT: LoginResult = { ret: 1 };
const TAKEN_ACCOUNT: LoginResult = { ret: 4 };
const UNREADABLE_RESPONSE: LoginResult = { unreadable: true };

/** Storage key with the user ID of the player who has just logged out. */
const LEFT_PLAYER_KEY = "host_left_player";

const getStorageKey = (kind: AccountKind) => `host_account_${kind}`;
const isLocked = (kind: AccountKind) => vault.isLocked(getStorageKey(kind));

/**
 * The accounts that this device signs in with: one of each kind. The guest is created on first use, the
 * others need a sign-in code once.
 */
export class Accounts {
  /** Base address of the account service. */
  baseAddress = "";
  /** The account that the player is signed in with. */
  current: { kind: AccountKind; result: LoginResult } | undefined;

  /** Signs in with the account of this device, or with the player of a sign-in code, who then replaces it. */
  async login(kind: AccountKind, code?: string): Promise<LoginResult> {
    const signIn = () => this.signIn(kind, code);
    if (this.findAccount(kind)) return signIn();
    // Lock, because two tabs without an account would otherwise each create one. Browsers that block storage
    // also refuse locks, so sign in without one there.
    return globalThis.navigator?.locks?.request(getStorageKey(kind), signIn).catch(signIn) ?? signIn();
  }

  private async signIn(kind: AccountKind, code?: string): Promise<LoginResult> {
    if (isLocked(kind)) await vault.open();
    // Don't create a new account, because it would overwrite the existing one.
    if (isLocked(kind)) return UNREADABLE_RESPONSE;
    const storedAccount = this.findAccount(kind);
    const account = storedAccount ?? (kind === "guest" ? createAccount() : undefined);
    const credentials = code === undefined ? getCredentials(account) : { code };
    const result = await this.requestLogin({
      ...credentials,
      [kind]: storedAccount || code ? "known" : "new",
    });
    if (!result.userId) return result;
    const { userId, token = "" } = result;
    // The password is unknown here if the player has used a sign-in code, or if the page has lost its account
    // and the server recognizes the player by a cookie. Keep the token instead.
    const password = userId === account?.userId ? account.password : token;
    await this.save(kind, { userId, password, token });
    storage.remove(LEFT_PLAYER_KEY);
    this.current = { kind, result: { ...result, loginChannelTypeS: LOGIN_KINDS[kind] } };
    return this.current.result;
  }

  /** Logs out. The page reloads after this. */
  leave() {
    if (this.current) storage.set(LEFT_PLAYER_KEY, String(this.current.result.userId));
  }

  /** Whether a login would only bring back the player who has just logged out. */
  leadsBack(kind: AccountKind) {
    return storage.get(LEFT_PLAYER_KEY) === String(this.findAccount(kind)?.userId);
  }

  async loginByToken(token: string): Promise<LoginResult> {
    const kinds = Object.keys(LOGIN_KINDS) as AccountKind[];
    if (kinds.some(isLocked)) await vault.open();
    const kind = kinds.find((kind) => this.findAccount(kind)?.token === token);
    if (kind) return this.login(kind);
    return kinds.some(isLocked) ? UNREADABLE_RESPONSE : UNKNOWN_ACCOUNT;
  }

  /**
   * Links the player to a way to sign in, which may be the current one. The response has a new sign-in code,
   * which replaces the previous one.
   */
  async link(kind: AccountKind): Promise<LoginResult> {
    const currentAccount = this.current && this.findAccount(this.current.kind);
    const linkedAccount = this.findAccount(kind);
    if (!currentAccount || isLocked(kind)) return UNREADABLE_RESPONSE;
    if (linkedAccount && linkedAccount.userId !== currentAccount.userId) return TAKEN_ACCOUNT;
    const result = await this.requestLogin({
      ...getCredentials(currentAccount),
      [kind]: "known",
      newCode: "1",
    });
    if (result.signInCode) await this.save(kind, currentAccount);
    return result;
  }

  private findAccount(kind: AccountKind): Account | undefined {
    const text = vault.get(getStorageKey(kind));
    return text ? JSON.parse(text) : undefined;
  }

  private save(kind: AccountKind, account: Account) {
    return vault.set(getStorageKey(kind), JSON.stringify(account));
  }

  private async requestLogin(fields: Record<string, string>): Promise<LoginResult> {
    // Send the password or code in the body, because web servers write addresses to their logs.
    const body = String(new URLSearchParams(fields));
    try {
      const { text } = await sendPatiently(`${this.baseAddress}open/v6/user/LoginByUserIdPasswd`, {
        method: "POST",
        body,
      });
      const { result, ret = 1 } = JSON.parse(text);
      return result ?? { ret };
    } catch {
      return {};
    }
  }
}

/** Returns the fields that prove the player's identity to the server. */
const getCredentials = (account?: Account): Record<string, string> =>
  account ? { userId: String(account.userId), password: account.password } : {};

/** Creates an account. The account service registers a new player for an ID that it doesn't know. */
function createAccount(): Account {
  const [number, ...parts] = crypto.getRandomValues(new Uint32Array(5));
  return {
    userId: 100_000_000 + (number % 800_000_000),
    password: parts.map((part) => part.toString(36)).join(""),
  };
}
