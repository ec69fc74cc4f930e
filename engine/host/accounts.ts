import { net } from "../net";
import { vault } from "../storage";

/** Response to a login. Empty if the account service couldn't be reached; without a user ID if it refused. */
export interface LoginResult {
  userId?: number;
  /** Reason for the refusal. */
  ret?: number;
  token?: string;
  authorCode?: string;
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
const UNREADABLE_RESPONSE: LoginResult = { unreadable: true };

const getStorageKey = (kind: AccountKind) => `host_account_${kind}`;
const isLocked = (kind: AccountKind) => vault.isLocked(getStorageKey(kind));

/** The accounts that this device signs in with: one of each kind, created on first use and then kept. */
export class Accounts {
  /** Base address of the account service. */
  baseAddress = "";
  /** The account that the player is signed in with. */
  current: { kind: AccountKind; result: LoginResult } | undefined;

  async login(kind: AccountKind): Promise<LoginResult> {
    const signIn = () => this.signIn(kind);
    if (this.findAccount(kind)) return signIn();
    // Lock, because two tabs without an account would otherwise each create one. Browsers that block storage
    // also refuse locks, so sign in without one there.
    return globalThis.navigator?.locks?.request(getStorageKey(kind), signIn).catch(signIn) ?? signIn();
  }

  private async signIn(kind: AccountKind): Promise<LoginResult> {
    if (isLocked(kind)) await vault.open();
    // Don't create a new account, because it would overwrite the existing one.
    if (isLocked(kind)) return UNREADABLE_RESPONSE;
    const storedAccount = this.findAccount(kind);
    const account = storedAccount ?? createAccount();
    const result = await this.requestLogin(account, { [kind]: storedAccount ? "known" : "new" });
    if (!result.userId) return result;
    const { userId, token = "" } = result;
    // If the page has lost its account, the server may recognize the player by a cookie, and return another
    // user ID. The password of that account is unknown here, so keep the token instead.
    const password = userId === account.userId ? account.password : token;
    await this.save(kind, { userId, password, token });
    this.current = {
      kind,
      result: {
        ...result,
        loginChannelTypeS: LOGIN_KINDS[kind],
        // ID of a linked account. If it is empty, the game offers to link one.
        snsId: this.getSocialId(userId),
      },
    };
    return this.current.result;
  }

  async loginByToken(token: string): Promise<LoginResult> {
    const kinds = Object.keys(LOGIN_KINDS) as AccountKind[];
    if (kinds.some(isLocked)) await vault.open();
    const kind = kinds.find((kind) => this.findAccount(kind)?.token === token);
    if (kind) return this.login(kind);
    return kinds.some(isLocked) ? UNREADABLE_RESPONSE : UNKNOWN_ACCOUNT;
  }

  /**
   * Links the player to another way to sign in. Returns false if that belongs to another player, if nobody is
   * signed in, or if a stored account can't be decrypted now.
   */
  bind(kind: AccountKind): boolean {
    const currentAccount = this.current && this.findAccount(this.current.kind);
    const boundAccount = this.findAccount(kind);
    if (!currentAccount || isLocked(kind) || (boundAccount && boundAccount.userId !== currentAccount.userId))
      return false;
    this.save(kind, currentAccount);
    // Tell the server as well, so that the link survives if the page loses it.
    void this.requestLogin(currentAccount, { [kind]: "known" });
    return true;
  }

  /** Returns the ID of a linked external account of the same player, or an empty string. */
  private getSocialId(userId: number) {
    const kind = (["google", "facebook"] as const).find(
      (other) => this.findAccount(other)?.userId === userId,
    );
    return kind ? `${kind}${userId}` : "";
  }

  private findAccount(kind: AccountKind): Account | undefined {
    const text = vault.get(getStorageKey(kind));
    return text ? JSON.parse(text) : undefined;
  }

  private save(kind: AccountKind, account: Account) {
    return vault.set(getStorageKey(kind), JSON.stringify(account));
  }

  private async requestLogin({ userId, password }: Account, loginFields: object): Promise<LoginResult> {
    // Send the password in the body, because web servers write addresses to their logs.
    const body = String(new URLSearchParams({ userId: String(userId), password, ...loginFields }));
    try {
      const { text } = await net.send(`${this.baseAddress}open/v6/user/LoginByUserIdPasswd`, {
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

/** Creates an account. The account service registers a new player for an ID that it doesn't know. */
function createAccount(): Account {
  const [number, ...parts] = crypto.getRandomValues(new Uint32Array(5));
  return {
    userId: 100_000_000 + (number % 800_000_000),
    password: parts.map((part) => part.toString(36)).join(""),
  };
}
