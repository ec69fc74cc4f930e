import { storage, vault } from "../storage";
import { sendPatiently } from "./send_patiently";

/** Why the account service refuses a login (`server/login_service.ts`). */
export enum Refusal {
  /** The password or sign-in code is wrong, or the login has ended. */
  Unknown = 1,
  /** The login is valid, but the browser has another player, who has to sign out first. */
  OtherPlayer = 3,
}

/** Response to a login. Empty if the account service couldn't be reached; without a user ID if it refused. */
export interface LoginResult {
  userId?: number;
  ret?: Refusal;
  /** Names this login to `loginByToken`. It isn't secret, because the browser proves the login by a cookie. */
  token?: string;
  authorCode?: string;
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

/** Storage key with the token of the player who has just signed out. */
const SIGNED_OUT_PLAYER_KEY = "host_left_player";

const kinds = Object.keys(LOGIN_KINDS) as AccountKind[];
const getStorageKey = (kind: AccountKind) => `host_account_${kind}`;

const createToken = (kind: AccountKind, userId: number) => `${kind} ${userId}`;

/**
 * Signs the player in. A browser has one player, whom the server recognizes by a cookie. The page only stores an
 * account if the browser sends no cookie. Accounts that older versions have stored are removed once it does.
 */
export class Accounts {
  /** Base address of the account service. */
  baseAddress = "";
  /** The account that the player is signed in with. */
  current: { kind: AccountKind; result: LoginResult } | undefined;
  /** Credentials of all attempts to sign up. Otherwise each lost response would leave an unused account behind. */
  private newGuest = createCredentials();

  constructor(
    /** Signs out the browser's player if they agree, so that another player can sign in. */
    private readonly askToSignOut: () => Promise<boolean> = async () => false,
  ) {}

  /** Token of the player who has just signed out, until somebody signs in. */
  get signedOutPlayer() {
    return storage.get(SIGNED_OUT_PLAYER_KEY);
  }

  /**
   * Signs in with the account that this device has stored for `kind`. Without one, "guest" signs in the browser's
   * player or a new one, and the other kinds are refused.
   */
  async login(kind: AccountKind): Promise<LoginResult> {
    if (!(await this.canReadAccounts())) return UNREADABLE_RESPONSE;
    const account = findStoredAccount(kind);
    if (account) return this.signIn(kind, getCredentials(account));
    // Without https, older versions have only stored a cookie for each kind, which the server finds.
    return kind === "guest" ? this.loginAsGuest() : this.signIn(kind, { [kind]: "new" });
  }

  /** Signs in the browser's player or a new one, after the login of the page's player has ended. */
  async startOver(): Promise<LoginResult> {
    this.newGuest = createCredentials();
    const result = await this.login("guest");
    if (result.ret !== Refusal.Unknown) return result;
    // The account that is stored for guests has ended, too.
    await vault.set(getStorageKey("guest"), "");
    return this.loginAsGuest();
  }

  /** Signs in the browser's player, or creates a new one if there is none. */
  private loginAsGuest(): Promise<LoginResult> {
    const signIn = () => this.signIn("guest", { guest: "new", ...this.newGuest });
    // Lock, because two tabs without an account would otherwise each create one. Browsers that block storage
    // also refuse locks, so sign in without one there.
    return globalThis.navigator?.locks?.request(getStorageKey("guest"), signIn).catch(signIn) ?? signIn();
  }

  /** Signs in the player of an earlier login, or the browser's player if the server no longer accepts that login. */
  async loginByToken(token: string): Promise<LoginResult> {
    const [kind, userId] = token.split(" ");
    if (userId) return this.signIn(kind as AccountKind, { ...findCredentials(Number(userId)), guest: "new" });
    if (!(await this.canReadAccounts())) return UNREADABLE_RESPONSE;
    // Older versions have stored a token of the server instead.
    return this.login(kinds.find((each) => findStoredAccount(each)?.token === token) ?? "guest");
  }

  /** Signs in the player of a sign-in code. The first use of a new code ends the previous one, and all older logins. */
  loginByCode(kind: AccountKind, code: string) {
    return this.signIn(kind, { guest: "known", code });
  }

  /** Creates a sign-in code for the current player. The previous code and all logins stay valid until it is used. */
  async createCode(): Promise<LoginResult> {
    const userId = this.current?.result.userId;
    return userId ? this.requestLogin({ ...findCredentials(userId), newCode: "1" }) : {};
  }

  /**
   * Signs out the player with this ID or sign-in code, or else the browser's player. A player without a code stays
   * signed in, and the response contains a new code, because nothing else would open the player again.
   */
  async signOut({ userId, code }: { userId?: number; code?: string } = {}): Promise<LoginResult> {
    const player = code ? { guest: "known", code } : userId ? findCredentials(userId) : { guest: "new" };
    const response = await this.requestLogin({ ...player, leave: "1" });
    if (response.userId && !response.signInCode) {
      await removeStoredAccounts(response.userId);
      storage.set(SIGNED_OUT_PLAYER_KEY, createToken(this.current?.kind ?? "guest", response.userId));
    }
    return response;
  }

  private async signIn(kind: AccountKind, fields: Record<string, string>): Promise<LoginResult> {
    const result = await this.requestLogin(fields);
    if (result.ret === Refusal.OtherPlayer)
      return (await this.askToSignOut()) ? this.signIn(kind, fields) : this.loginAsGuest();
    if (!result.userId) return result;
    if (result.isRemembered) await removeStoredAccounts(result.userId);
    else if (fields.password) void this.storeWithoutCookie(kind, fields);
    storage.remove(SIGNED_OUT_PLAYER_KEY);
    const token = createToken(kind, result.userId);
    const login = { ...result, token, jwttoken: token, loginChannelTypeS: LOGIN_KINDS[kind] };
    this.current = { kind, result: login };
    return login;
  }

  /**
   * Stores an account if the browser doesn't send a cookie for it. Other servers set none, and browsers refuse those
   * of a page within another site's page. Pages without https store nothing, because they can't encrypt it.
   */
  private async storeWithoutCookie(kind: AccountKind, { userId, password }: Record<string, string>) {
    const { ret } = await this.requestLogin({ guest: "known", userId });
    if (ret && crypto.subtle)
      await vault.set(getStorageKey(kind), JSON.stringify({ userId: Number(userId), password }));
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
    try {
      const { text } = await sendPatiently(`${this.baseAddress}open/v6/user/LoginByUserIdPasswd`, {
        method: "POST",
        body,
      });
      // A response without `ret` isn't the service's, but that of a proxy, for example.
      const { result, ret } = JSON.parse(text);
      return result ?? (ret ? { ret } : {});
    } catch {
      return {};
    }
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
