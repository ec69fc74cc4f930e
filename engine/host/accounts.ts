import { vault } from "../storage";
import { sendPatiently } from "./send_patiently";

/** Why the account service refuses a login (`server/login_service.ts`). */
export enum Refusal {
  /** The password or sign-in code is wrong, or the login has ended. */
  Unknown = 1,
  /** The player has to answer a question first. */
  Question = 3,
}

/** Response to a login. Empty if the account service couldn't be reached; without a user ID if it refused. */
export interface LoginResult {
  userId?: number;
  ret?: Refusal;
  /** Names this login to `loginByToken`. It isn't secret, because the browser proves the login by a cookie. */
  token?: string;
  authorCode?: string;
  /** Players who can continue in this browser. The player has to choose one, or to start as a new one. */
  players?: { userId: number; name: string }[];
  /** Name of the player that the login opens, if the page has to ask first. */
  name?: string;
  /** Name of the browser's player, if the login signs them out. */
  lastName?: string;
  /** New code that opens the player on any device. */
  signInCode?: string;
  /** Address at which other devices find the game. */
  address?: string;
  /** How players reach the host of the game. Undefined if the host hasn't set it. */
  contact?: string;
  /** Set if this device has stored an account that can't be decrypted at the moment. */
  unreadable?: true;
  [field: string]: unknown;
}

/** Ways to sign in, with the game's names for them. */
const LOGIN_KINDS = { guest: "device", google: "google", facebook: "fb" };

export type AccountKind = keyof typeof LOGIN_KINDS;

/** An account that the page itself has stored. Versions from before 2027 always did so. */
interface StoredAccount {
  userId: number;
  password: string;
  token?: string;
}

const UNREADABLE_RESPONSE: LoginResult = { unreadable: true };

const kinds = Object.keys(LOGIN_KINDS) as AccountKind[];
const getStorageKey = (kind: AccountKind) => `host_account_${kind}`;

const createToken = (kind: AccountKind, userId: number) => `${kind} ${userId}`;

/**
 * Signs the player in. The server recognizes a browser's players by cookies. The page only stores an account if the
 * browser sends no cookie. Accounts that older versions have stored are removed once it does.
 */
export class Accounts {
  /** Base address of the account service. */
  baseAddress = "";
  /** The account that the player is signed in with. */
  current: { kind: AccountKind; result: LoginResult } | undefined;

  constructor(
    /** Asks the player a question of the server. Returns fields with the answer, or undefined if they refuse. */
    private readonly ask: (question: LoginResult) => Promise<Record<string, string> | undefined>,
  ) {}

  /**
   * Signs in with the account that this device has stored for `kind`. Without one, "guest" signs in the browser's
   * player or a new one, and the other kinds are refused.
   */
  async login(kind: AccountKind): Promise<LoginResult> {
    if (!(await this.canReadAccounts())) return UNREADABLE_RESPONSE;
    const account = findStoredAccount(kind);
    if (account) return this.signIn(kind, getCredentials(account));
    return kind === "guest" ? this.loginAsGuest() : { ret: Refusal.Unknown };
  }

  /** Signs in the browser's player. If there is none, the player chooses an earlier one, or starts as a new one. */
  loginAsGuest(): Promise<LoginResult> {
    return this.signIn("guest", { guest: "new", ...createCredentials() });
  }

  /** Signs in the player of an earlier login, or the browser's player if the server no longer accepts that login. */
  async loginByToken(token: string): Promise<LoginResult> {
    const [kind, userId] = token.split(" ");
    if (userId) return this.signIn(kind as AccountKind, { ...findCredentials(Number(userId)), guest: "new" });
    if (!(await this.canReadAccounts())) return UNREADABLE_RESPONSE;
    // Older versions have stored a token of the server instead.
    return this.login(kinds.find((each) => findStoredAccount(each)?.token === token) ?? "guest");
  }

  /**
   * Signs in the player of a sign-in code, which comes from the player or from a link. The first use of a new code ends
   * the previous one, and all older logins.
   */
  loginByCode(kind: AccountKind, code: string, source: "link" | "known" = "known") {
    return this.signIn(kind, { guest: source, code });
  }

  /** Creates a sign-in code for the current player. The previous code and all logins stay valid until it is used. */
  async createCode(): Promise<LoginResult> {
    const userId = this.current?.result.userId;
    return userId ? this.requestLogin({ ...findCredentials(userId), newCode: "1" }) : {};
  }

  /** Signs out the current player. The browser still remembers players without a sign-in code. */
  async signOut(): Promise<LoginResult> {
    const result = await this.requestLogin({ ...findCredentials(this.current?.result.userId), leave: "1" });
    if (result.userId && (result.isRemembered || result.snsId)) await removeStoredAccounts(result.userId);
    return result;
  }

  private async signIn(kind: AccountKind, fields: Record<string, string>): Promise<LoginResult> {
    const result = await this.requestLogin(fields);
    if (result.ret === Refusal.Question) {
      const answer = await this.ask(result);
      return answer ? this.signIn(kind, { ...fields, ...answer }) : this.loginAsGuest();
    }
    // Forget a stored account that has ended. Otherwise "Guest" would always ask for its sign-in code.
    if (result.ret === Refusal.Unknown) await removeStoredAccounts(Number(fields.userId));
    if (!result.userId) return result;
    if (result.isRemembered) await removeStoredAccounts(result.userId);
    else await this.storeWithoutCookie(kind, result.userId, fields.password ?? result.token);
    const token = createToken(kind, result.userId);
    const login = { ...result, token, jwttoken: token, loginChannelTypeS: LOGIN_KINDS[kind] };
    this.current = { kind, result: login };
    return login;
  }

  /**
   * Stores an account if the browser doesn't send a cookie for it. Other servers set none, and browsers refuse those
   * of a page within another site's page. Pages without https store nothing, because they can't encrypt it.
   */
  private async storeWithoutCookie(kind: AccountKind, userId: number, password: string) {
    const { ret } = await this.requestLogin({ guest: "known", userId: String(userId) });
    if (ret && crypto.subtle) await vault.set(getStorageKey(kind), JSON.stringify({ userId, password }));
  }

  /** Whether all stored accounts can be read. If not, a new one would take the place of the player's own. */
  private async canReadAccounts() {
    const isLocked = () => kinds.some((kind) => vault.isLocked(getStorageKey(kind)));
    if (isLocked()) await vault.open();
    return !isLocked();
  }

  private async requestLogin(fields: Record<string, string>): Promise<LoginResult> {
    // Send passwords and codes in the body, because web servers write addresses to their logs.
    const body = String(new URLSearchParams(fields));
    const send = async (): Promise<LoginResult> => {
      try {
        const address = `${this.baseAddress}open/v6/user/LoginByUserIdPasswd`;
        const { text } = await sendPatiently(address, { method: "POST", body });
        // A response without `ret` isn't the service's, but that of a proxy, for example.
        const { result, ...refusal } = JSON.parse(text);
        return result ?? (refusal.ret ? refusal : {});
      } catch {
        return {};
      }
    };
    // Lock sign-ups, because two tabs without an account would otherwise each create one. Browsers that block storage
    // also refuse locks, so sign up without one there.
    const locks = fields.password ? globalThis.navigator?.locks : undefined;
    return locks?.request(getStorageKey("guest"), send).catch(send) ?? send();
  }
}

function findStoredAccount(kind: AccountKind): StoredAccount | undefined {
  const text = vault.get(getStorageKey(kind));
  return text ? JSON.parse(text) : undefined;
}

async function removeStoredAccounts(userId: number) {
  for (const kind of kinds)
    if (findStoredAccount(kind)?.userId === userId) await vault.set(getStorageKey(kind), "");
}

const getCredentials = ({ userId, password }: StoredAccount) => ({
  guest: "known",
  userId: String(userId),
  password,
});

/** Returns the fields that name a player to the server. The cookie proves their identity, or a stored password. */
function findCredentials(userId = 0): Record<string, string> {
  const account = kinds.map(findStoredAccount).find((stored) => stored?.userId === userId);
  return account ? getCredentials(account) : { guest: "known", userId: String(userId) };
}

/** Creates an account. The account service registers a new player for an ID that it doesn't know. */
function createCredentials() {
  const [number, ...parts] = crypto.getRandomValues(new Uint32Array(5));
  return {
    userId: String(100_000_000 + (number % 800_000_000)),
    password: parts.map((part) => part.toString(36)).join(""),
  };
}
