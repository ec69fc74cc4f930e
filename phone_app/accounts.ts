import { scheduler } from "#engine/scheduler";
import { tabStorage, vault } from "#engine/storage";
import { type LoginFields, type LoginResponse, Refusal } from "./login_request";
import { sendPatiently } from "./send_patiently";
import { type AccountKind, StoredAccounts } from "./stored_accounts";

/** Result of a login, as the game gets it. Empty if the account service couldn't be reached. */
export interface LoginResult extends LoginResponse {
  /** In `current`: names the login to `loginByToken`. Isn't secret, because the browser proves the login by a cookie. */
  token?: string;
  /** Way to sign in. Only set in `current`. */
  kind?: AccountKind;
  /** Whether the browser can sign in the player at the next visit. */
  isKept?: boolean;
  /** Set if this device has stored an account that can't be decrypted at the moment. */
  unreadable?: true;
  [field: string]: unknown;
}

/** The game's names for the ways to sign in. */
const CHANNELS: Record<AccountKind, string> = { guest: "device", google: "google", facebook: "fb" };

/** Seconds until a request without a response is repeated. */
const RETRY_SECONDS = 5;
/** Maximum number of times that a login is repeated until the service remembers the player. */
const MAX_REPETITIONS = 3;

/** The game stores the token of its latest login under this name, and removes it when the player signs out. */
const LATEST_TOKEN_KEY = "android_storage_token";

/** The tab stores its player under this name, see `LoginFields.tabPlayerId`. */
const TAB_PLAYER_KEY = "tab_player";

/** Signs the player in. The service recognizes the browser by a cookie, and remembers its players. */
export class Accounts {
  /** Base address of the account service. */
  baseAddress = "";
  /** The login of the player who is signed in. */
  current: LoginResult | undefined;
  /** The server's token of the current login. */
  private password = "";
  private readonly storedAccounts = new StoredAccounts();

  constructor(
    /**
     * Asks the player how to go on after the service has refused `fields`. Returns the fields of the next attempt, or
     * undefined to give up.
     */
    private readonly ask: (refusal: LoginResult, fields: LoginFields) => Promise<LoginFields | undefined>,
  ) {}

  /**
   * Signs in with the account that this device has stored for `kind`, or else as the tab's player, or as the browser's in
   * a new tab. Without any of these, the player chooses who they are. Only "guest" starts as a new player at a first visit
   * without asking.
   */
  async login(kind: AccountKind): Promise<LoginResult> {
    if (!(await this.storedAccounts.canRead())) return { unreadable: true };
    const account = this.storedAccounts.find(kind);
    if (account) return this.signIn(kind, account);
    if (kind !== "guest") return this.signIn(kind, { guest: "new" });
    // Only sign up after the first response, which sets the browser's cookie. So two tabs share their new player.
    const result = await this.requestLogin({ guest: "new" });
    if (result.ret) return this.signIn(kind, createDefaultLogin());
    return result.userId ? this.keepLogin(result, kind) : result;
  }

  /** Signs in the player of an earlier login, or the tab's player if that login has ended. */
  async loginByToken(token: string): Promise<LoginResult> {
    const [kind, userId] = token.split(" ");
    // Older versions have stored a token of the server instead.
    if (!userId) return this.login(this.storedAccounts.findKind(token) ?? "guest");
    const fields = this.storedAccounts.identify(Number(userId));
    // A new page doesn't name the player of its stored token. All tabs share that token, and its player may have signed out
    // at another address of the game.
    const isNamed = this.current || fields.password || vault.get(LATEST_TOKEN_KEY) !== token;
    return this.signIn(kind as AccountKind, { ...(isNamed ? fields : {}), guest: "new" });
  }

  /** Signs in, and asks the player each time that the service refuses. */
  async signIn(kind: AccountKind, fields: LoginFields): Promise<LoginResult> {
    const result = await this.requestLogin(fields);
    if (result.userId) return this.keepLogin(result, kind, fields.password);
    // Forget a stored account that has ended. Otherwise each visit would try it again.
    if (result.ret === Refusal.Unknown) await this.storedAccounts.remove(Number(fields.userId));
    const nextFields = await this.ask(result, fields);
    // A stored account would open the signed-out player without their sign-in code.
    if (nextFields?.agreed && result.lastName !== undefined) await this.storedAccounts.remove(result.lastId);
    return nextFields ? this.signIn(kind, nextFields) : result;
  }

  /**
   * Repeats the current login. The service refuses it if it has ended, or with a question if another tab has signed in a
   * player with a sign-in code.
   */
  async repeatLogin(): Promise<LoginResult> {
    return this.current ? this.requestLogin(this.currentFields) : {};
  }

  /**
   * Creates a sign-in code for the current player, and a login that stays valid when the code is used. The previous
   * code and all other logins also stay valid until then. `isAgreed` is whether the player has agreed to the question of
   * `repeatLogin`.
   */
  async createCode(isAgreed: boolean): Promise<string | undefined> {
    const fields: LoginFields = { ...this.currentFields, newCode: "1", ...(isAgreed && { agreed: "1" }) };
    const { signInCode, ...result } = await this.requestLogin(fields);
    if (result.userId) await this.keepLogin(result);
    return signInCode;
  }

  /** Activates the current player's new sign-in code, which ends the previous one and all older logins. */
  async activateCode(code: string): Promise<LoginResult> {
    const result = await this.requestLogin({ guest: "known", code });
    if (result.userId) return this.keepLogin(result);
    if (result.ret) return result;
    // Repeat this until the server responds. Otherwise the next new code would replace this one.
    await scheduler.wait(RETRY_SECONDS);
    return this.activateCode(code);
  }

  /** Signs out the current player. The browser still remembers players without a sign-in code. */
  async signOut(): Promise<LoginResult> {
    const result = await this.requestLogin({ ...this.currentFields, leave: "1" });
    // Nothing else opens the player of a stored account if there is neither a cookie nor a sign-in code.
    if (result.isRemembered || result.snsId) await this.storedAccounts.remove(result.userId);
    if (result.userId) tabStorage.set(TAB_PLAYER_KEY, "0");
    return result;
  }

  /**
   * Fields that name the current player. Guests also send their password: if the browser's cookies were cleared while the
   * page was open, nothing else could open them again.
   */
  private get currentFields(): LoginFields {
    const fields = this.storedAccounts.identify(this.current?.userId);
    return this.current?.snsId ? fields : { password: this.password, ...fields };
  }

  /**
   * Makes this the current login, and lets the browser remember it. `password` stays valid if the host has started the
   * game with another folder by mistake. A token from there doesn't.
   */
  private async keepLogin(
    result: LoginResult,
    kind = this.current?.kind ?? "guest",
    password = result.token,
  ): Promise<LoginResult> {
    const userId = Number(result.userId);
    tabStorage.set(TAB_PLAYER_KEY, String(userId));
    if (result.isRemembered) await this.storedAccounts.remove(userId);
    const isKept = result.isRemembered || (await this.remember(kind, userId, password));
    const token = `${kind} ${userId}`;
    this.password = result.token ?? "";
    this.current = { ...result, isKept, kind, token, jwttoken: token, loginChannelTypeS: CHANNELS[kind] };
    return this.current;
  }

  /**
   * Repeats a login until the service remembers the player for this browser: the first response may have set the cookie,
   * and another tab may have replaced it. If that fails, stores the account. Other services set no cookie, and browsers
   * refuse those of a page within another site's page. Returns false if the browser keeps neither.
   */
  private async remember(kind: AccountKind, userId: number, password = "") {
    let response: LoginResult = { userId };
    for (let count = 0; count < MAX_REPETITIONS && response.userId; count++) {
      response = await this.requestLogin({ guest: "known", userId: String(userId), password });
      if (response.isRemembered) return true;
    }
    const isStored = await this.storedAccounts.add(kind, { userId, password });
    // Without a response, the service may remember the player.
    return isStored || (!response.userId && !response.ret);
  }

  private async requestLogin(fields: LoginFields): Promise<LoginResult> {
    // Send passwords and codes in the body, because web servers write addresses to their logs.
    const tabPlayerId = tabStorage.get(TAB_PLAYER_KEY);
    const body = String(new URLSearchParams({ ...fields, ...(tabPlayerId && { tabPlayerId }) }));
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
    // Let tabs take turns, because two of them without a player would otherwise each create one. Browsers that block
    // storage also refuse locks, so sign in without one there.
    const locks = fields.guest === "new" ? globalThis.navigator?.locks : undefined;
    return locks?.request("login", send).catch(send) ?? send();
  }
}

/** Returns the fields that sign up a new player. The service registers each user ID that it doesn't know. */
export function createPlayerLogin(): LoginFields {
  const [number, ...parts] = crypto.getRandomValues(new Uint32Array(5));
  return {
    guest: "known",
    userId: String(100_000_000 + (number % 800_000_000)),
    password: parts.map((part) => part.toString(36)).join(""),
  };
}

/** Returns the fields that sign in the tab's or the browser's player, or a new one at the first visit. */
export const createDefaultLogin = (): LoginFields => ({ ...createPlayerLogin(), guest: "new" });
