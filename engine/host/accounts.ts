import { net } from "../net";
import { vault } from "../storage";

/** What the account service tells of a login: nothing where nobody reached it, and no user id where it refused. */
export interface LoginResult {
  userId?: number;
  /** Why it refused. */
  ret?: number;
  token?: string;
  authorCode?: string;
  /** The player has an account here, but the device can't read it now. */
  unreadable?: true;
  [field: string]: unknown;
}

/** Who signs in, and how the game calls that. */
const KINDS = { guest: "device", google: "google", facebook: "fb" };

export type AccountKind = keyof typeof KINDS;

interface Account {
  userId: number;
  password: string;
  token?: string;
}

const UNKNOWN: LoginResult = { ret: 1 };
const UNREADABLE: LoginResult = { unreadable: true };

const placeOf = (kind: AccountKind) => `host_account_${kind}`;
const isLocked = (kind: AccountKind) => vault.isLocked(placeOf(kind));

/** The accounts that this device signs in with: one of each kind, made at its first use and kept. */
export class Accounts {
  /** Where the account service is. */
  address = "";
  /** The account that the game plays with. */
  current: { kind: AccountKind; result: LoginResult } | undefined;

  async login(kind: AccountKind): Promise<LoginResult> {
    const signIn = () => this.signIn(kind);
    if (this.find(kind)) return signIn();
    // Two pages that know no account would make one each. A browser that refuses to store refuses locks as well.
    return globalThis.navigator?.locks?.request(placeOf(kind), signIn).catch(signIn) ?? signIn();
  }

  private async signIn(kind: AccountKind): Promise<LoginResult> {
    if (isLocked(kind)) await vault.open();
    // A new account would take the place of the old one.
    if (isLocked(kind)) return UNREADABLE;
    const known = this.find(kind);
    const account = known ?? makeAccount();
    const result = await this.ask(account, { [kind]: known ? "known" : "new" });
    if (!result.userId) return result;
    const { userId, token = "" } = result;
    // The services may know a player whom the page could not keep. Then his token is all that he has to show.
    const password = userId === account.userId ? account.password : token;
    await this.keep(kind, { userId, password, token });
    this.current = {
      kind,
      result: {
        ...result,
        loginChannelTypeS: KINDS[kind],
        // Guests have no account elsewhere; the game offers them to link one.
        snsId: this.linkOf(userId),
      },
    };
    return this.current.result;
  }

  async loginByToken(token: string): Promise<LoginResult> {
    const kinds = Object.keys(KINDS) as AccountKind[];
    if (kinds.some(isLocked)) await vault.open();
    const kind = kinds.find((kind) => this.find(kind)?.token === token);
    if (kind) return this.login(kind);
    return kinds.some(isLocked) ? UNREADABLE : UNKNOWN;
  }

  /** Lets the current player sign in by another way too. False when somebody else does so already. */
  bind(kind: AccountKind): boolean {
    const mine = this.current && this.find(this.current.kind);
    const known = this.find(kind);
    if (!mine || isLocked(kind) || (known && known.userId !== mine.userId)) return false;
    this.keep(kind, mine);
    // Should the page forget the link, the services know it from now on.
    void this.ask(mine, { [kind]: "known" });
    return true;
  }

  /** The account elsewhere that leads to the same player. */
  private linkOf(userId: number) {
    const kind = (["google", "facebook"] as const).find((other) => this.find(other)?.userId === userId);
    return kind ? `${kind}${userId}` : "";
  }

  private find(kind: AccountKind): Account | undefined {
    const text = vault.get(placeOf(kind));
    return text ? JSON.parse(text) : undefined;
  }

  private keep(kind: AccountKind, account: Account) {
    return vault.set(placeOf(kind), JSON.stringify(account));
  }

  private async ask({ userId, password }: Account, way: object): Promise<LoginResult> {
    // Not in the address: web servers in between write that into their logs.
    const body = String(new URLSearchParams({ userId: String(userId), password, ...way }));
    try {
      const { text } = await net.send(`${this.address}open/v6/user/LoginByUserIdPasswd`, {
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

/** The account service takes an id that it does not know as a new player's. */
function makeAccount(): Account {
  const [number, ...words] = crypto.getRandomValues(new Uint32Array(5));
  return {
    userId: 100_000_000 + (number % 800_000_000),
    password: words.map((word) => word.toString(36)).join(""),
  };
}
