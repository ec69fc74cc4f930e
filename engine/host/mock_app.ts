import { storage, vault } from "../storage";
import { type AccountKind, Accounts, type LoginResult, Refusal } from "./accounts";
import { callGame } from "./call_game";
import { codeLink } from "./code_link";
import { copyText } from "./copy_text";
import { host } from "./host";
import { getPhrases } from "./phrases";
import { Store } from "./store";

/** A dialog that the phone would show over the game. */
export interface DialogOptions {
  title: string;
  text: string;
  /** Labels of the buttons that agree. Without one, the player can only wait or refuse. */
  yes?: string | string[];
  no: string;
  /** Seconds after which the dialog counts as agreed to. */
  seconds?: number;
  /** Text in large type that the player may copy. */
  code?: string;
}

/** Resolves to 0 if the player refuses, or else to the number of the button that agrees, from 1 on. */
export type ShowDialog = (options: DialogOptions) => Promise<number>;

/**
 * Shows a dialog with a text field, which contains `typed` at first. Resolves to its text, or to undefined if
 * the player refuses.
 */
export type AskForText = (options: DialogOptions, typed: string) => Promise<string | undefined>;

const VIDEO_SECONDS = 5;

/** The game stores the account under this name before it signs out, and then asks once how to sign in. */
const LEFT_ACCOUNT_KEY = "changeAccount_hwGoogle_flag";
/** Name of a copy, which is kept until the next login if only a sign-in code opens the account again. */
const SIGNED_OUT_KEY = "host_signed_out";

/** Verification data of an adult, with a limit for payments that no purchase reaches. */
const ADULT_VERIFICATION = {
  is_adult: 1,
  login_limited_code: 0,
  charge_limited_code: 0,
  pay_limit: 100_000_00,
  remaining_charge: 100_000_00,
};

/**
 * Plays the role of the phone app in a browser. It signs players in at the account service, and lets them
 * decide how payments, videos and shares end. Calls of methods that aren't listed here are ignored, such as
 * reports.
 */
export class MockApp {
  private readonly accounts: Accounts = new Accounts((question) => this.askBeforeLogin(question));
  private readonly store = new Store(this.accounts);
  /** Whether the game only admits players with a verified real name. */
  private requiresRealNames = false;

  constructor(
    private readonly showDialog: ShowDialog,
    private readonly askForText: AskForText = async () => undefined,
  ) {}

  /** Replaces `host.call`. */
  readonly call = (_type: string, method: string, ...texts: string[]) => {
    void this.methods[method]?.(...texts);
  };

  private readonly methods: Record<string, (...texts: string[]) => unknown> = {
    getSystemInfo: () =>
      callGame("onGetSystemInfo", {
        appVersion: "22",
        model: "Browser",
        brand: "Web",
        sdkVersion: "1",
        appsFlyerId: "",
        isDebug: "0",
      }),
    initSDK: (settings) => {
      const { loginUrl, surveySwitch } = JSON.parse(settings);
      this.accounts.baseAddress = loginUrl;
      this.requiresRealNames = Boolean(surveySwitch);
      // Let the game ask again how to sign in if the page was closed in the meantime. A link does so by itself.
      const leftAccount = vault.get(SIGNED_OUT_KEY);
      if (leftAccount && codeLink.read() === undefined) void vault.set(LEFT_ACCOUNT_KEY, leftAccount);
    },
    loginHwGuest: () => this.login(() => this.signIn("guest")),
    loginHwGoogle: () => this.login(() => this.signIn("google")),
    loginHwFacebook: () => this.login(() => this.signIn("facebook")),
    loginByYiDun: () => this.login(() => this.signIn("guest")),
    loginByToken: (token) => this.login(() => this.signIn("guest", this.accounts.loginByToken(token))),
    // The game restarts right after this.
    logoutAccount: () => {
      host.unfinishedWork = this.confirmSignOut();
    },
    bindAccount: async () => {
      const isLinked = await this.showNewCode();
      callGame("onBindResult", isLinked ? { code: 0, msg: "" } : { code: 1, msg: "" });
    },
    // Opens the customer service, where players replace a lost sign-in code. They get their first one from "Link
    // Account", which the game then hides.
    ShowAIHelp: async () => {
      const { snsId, contact: code } = this.accounts.current?.result ?? {};
      const { support: title, askHost, lostCode, newCode, noServer, close: no } = getPhrases();
      const question = snsId ? { text: lostCode, yes: newCode } : { text: askHost };
      if (!(await this.showDialog({ title, ...question, code, no }))) return;
      // Restart, because the new code has ended the credentials with which the game would reconnect.
      if (await this.showNewCode()) host.restart();
      else void this.showDialog({ title, text: noServer, no });
    },
    setRealNameAuthentication: () => {
      storage.set(this.realNameKey, "1");
      callGame("onSurveyResult", { code: 0 });
      this.reportRealName();
    },
    getPayReq: (product = "", price = "", name = "", _count = "", extraProduct = "", role = "") => {
      const { store, offer, buy, cancel } = getPhrases();
      const agree = () => this.showDialog({ title: store, text: offer(name, price), yes: buy, no: cancel });
      return this.store.sell(agree, { product, extraProduct, role });
    },
    // The game calls this at each login, so it resumes unfinished orders. It returns no details, because
    // products have no prices of their own here.
    queryAllProductDetail: () => this.store.resume(),
    showAD: async () => {
      const { video, reward, close } = getPhrases();
      const wasWatched = await this.showDialog({
        title: video,
        text: reward,
        no: close,
        seconds: VIDEO_SECONDS,
      });
      callGame("onRewardCallback", { code: wasWatched ? "0" : "1" });
    },
    // Only asks the player, because nothing is really posted.
    shareNative: async () => {
      const { share, invite, cancel } = getPhrases();
      if (await this.showDialog({ title: share, text: invite, yes: share, no: cancel }))
        callGame("onShareCallback", {});
    },
    checkNotifyAuthor: () => callGame("onCheckNotifyAuthor", "1"),
    copyText: (text) => copyText(text),
    // A page can't close itself, so this tab reloads. It then waits for the player, unless the game wants to
    // restart. Other tabs can continue.
    exitGameProgram: () => {
      if (!host.restartsAfterExit) history.replaceState(host.language, "");
      host.restart();
    },
  };

  /**
   * Waits for the player after the game was closed. An automatic restart would log the player out on other
   * devices.
   */
  async waitForRestart() {
    const language: unknown = history.state;
    if (typeof language !== "string") return;
    host.language = language;
    const { closed, start } = getPhrases();
    await this.showDialog({ title: "Gloops", text: closed, no: start });
    // Clear the state only after the dialog. Browsers may reload a tab that has waited for a long time, and
    // the dialog must then appear again.
    history.replaceState(null, "");
  }

  /**
   * Shows a new sign-in code until the player has saved it. Resolves to false if there is none, or if another one
   * has replaced it in the meantime.
   */
  private async showNewCode() {
    const { codeTitle: title, codeUse, sharedComputer, codeSaved: no } = getPhrases();
    const { signInCode, address = "" } = await this.accounts.createCode();
    if (!signInCode) return false;
    const code = codeLink.create(address, signInCode);
    const isSaved = this.showDialog({ title, text: `${codeUse} ${sharedComputer}`, code, no });
    // Use the code while it is on the screen, because players may write it down, and then close the page.
    const { kind = "guest" } = this.accounts.current ?? {};
    const { ret } = await this.accounts.loginByCode(kind, signInCode);
    await isSaved;
    return ret !== Refusal.Unknown;
  }

  /** Signs out the current player. If they have a sign-in code, says first that they will need it. */
  private async confirmSignOut() {
    const { needsCode, signOut, stillSignedIn, back, close } = getPhrases();
    const question = { title: signOut, text: needsCode, yes: signOut, no: back };
    // Without the stored account, the game signs in the same player when it restarts.
    if (this.accounts.current?.result.snsId && !(await this.showDialog(question)))
      return vault.set(LEFT_ACCOUNT_KEY, "");
    const { userId, ret, snsId } = await this.accounts.signOut();
    if (snsId) await vault.set(SIGNED_OUT_KEY, vault.get(LEFT_ACCOUNT_KEY) ?? "");
    if (!userId && !ret) await this.showDialog({ title: "Gloops", text: stillSignedIn, no: close });
  }

  /** See `Accounts.ask`. */
  private async askBeforeLogin(question: LoginResult): Promise<Record<string, string> | undefined> {
    const { players, name = "", lastName } = question;
    const { whoPlays, haveCode, newPlayer, signIn, openPlayer, replacePlayer, back } = getPhrases();
    if (players) {
      const yes = [...players.map((player) => player.name), haveCode];
      const choice = await this.showDialog({ title: "Gloops", text: whoPlays, yes, no: newPlayer });
      // Without a choice, the login goes on with the ID of the new player.
      if (!choice) return { guest: "known" };
      const { userId } = players[choice - 1] ?? (await this.askForCode("guest"));
      return userId ? { guest: "known", userId: String(userId) } : this.askBeforeLogin(question);
    }
    const options = lastName
      ? { text: replacePlayer(lastName, name || newPlayer), no: back }
      : { text: openPlayer(name), no: newPlayer };
    return (await this.showDialog({ title: signIn, ...options, yes: signIn })) ? { agreed: "1" } : undefined;
  }

  /** Signs in with the code in the page's address, or else by `signIn`. Reports the result to the game. */
  private async login(signIn: () => Promise<LoginResult>) {
    const lastId = this.accounts.current?.result.userId;
    const code = codeLink.read();
    let result: LoginResult = {};
    if (code !== undefined) {
      // At a shared computer, players leave out the code after "#", because the browser would remember it.
      result = await (code ? this.loginByCode("guest", code, undefined, "link") : this.askForCode("guest"));
      codeLink.remove();
    }
    if (!result.userId) result = await signIn();
    callGame("onLoginResult", result);
    if (!result.userId) return;
    void vault.set(SIGNED_OUT_KEY, "");
    if (this.requiresRealNames) this.reportRealName();
    // The game can't change its player while it runs.
    if (lastId && result.userId !== lastId) return host.restart();
    const { noStorage, close } = getPhrases();
    if (storage.isForbidden) void this.showDialog({ title: "Gloops", text: noStorage, no: close });
  }

  /**
   * Returns the result of `login`. If there is no account for it, or if it is no longer valid, asks for a sign-in code.
   * Without a code, signs in the browser's player or a new one.
   */
  private async signIn(kind: AccountKind, login = this.accounts.login(kind)): Promise<LoginResult> {
    const result = await login;
    if (result.ret !== Refusal.Unknown) return result;
    const { signedOut, enterCode, newPlayer } = getPhrases();
    const player = await this.askForCode(kind, kind === "guest" ? signedOut : enterCode, newPlayer);
    return player.userId ? player : this.accounts.loginAsGuest();
  }

  /** Asks for a sign-in code until one is accepted. If the player taps the button `no`, the result is empty. */
  private async askForCode(
    kind: AccountKind,
    text = getPhrases().enterCode,
    no = getPhrases().back,
    typed = "",
  ): Promise<LoginResult> {
    const { signIn } = getPhrases();
    const code = await this.askForText({ title: signIn, text, yes: signIn, no }, typed);
    return code === undefined ? {} : this.loginByCode(kind, codeLink.parse(code), no);
  }

  /** Signs in with a code, and asks for another one if it isn't accepted. */
  private async loginByCode(
    kind: AccountKind,
    code: string,
    no?: string,
    source?: "link",
  ): Promise<LoginResult> {
    const result = await this.accounts.loginByCode(kind, code, source);
    if (result.userId) return result;
    const { wrongCode, noServer } = getPhrases();
    return this.askForCode(kind, result.ret ? wrongCode : noServer, no, code);
  }

  private get realNameKey() {
    return `host_name_${this.accounts.current?.result.userId}`;
  }

  private reportRealName() {
    const user_id = this.accounts.current?.result.userId;
    callGame("onFreshSurveyInfo", {
      user_id,
      verified: Number(storage.get(this.realNameKey) ?? 0),
      ...ADULT_VERIFICATION,
    });
  }
}
