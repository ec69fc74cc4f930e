import { storage } from "../storage";
import { type AccountKind, Accounts, type LoginResult } from "./accounts";
import { callGame } from "./call_game";
import { copyText } from "./copy_text";
import { host } from "./host";
import { getPhrases } from "./phrases";
import { Store } from "./store";

/** A dialog that the phone would show over the game. */
export interface DialogOptions {
  title: string;
  text: string;
  /** Label of the button that agrees. Without it, the player can only wait or refuse. */
  yes?: string;
  no: string;
  /** Seconds after which the dialog counts as agreed to. */
  seconds?: number;
  /** Text in large type that the player may copy. */
  code?: string;
}

export type ShowDialog = (options: DialogOptions) => Promise<boolean>;

/**
 * Shows a dialog with a text field, which contains `typed` at first. Resolves to its text, or to undefined if
 * the player refuses.
 */
export type AskForText = (options: DialogOptions, typed: string) => Promise<string | undefined>;

const VIDEO_SECONDS = 5;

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
  private readonly accounts = new Accounts();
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
    },
    loginHwGuest: () => this.login("guest"),
    loginHwGoogle: () => this.login("google"),
    loginHwFacebook: () => this.login("facebook"),
    loginByYiDun: () => this.login("guest"),
    logoutAccount: () => this.accounts.leave(),
    loginByToken: async (token) => this.endLogin(await this.accounts.loginByToken(token)),
    bindAccount: async (channel) => {
      const { signInCode, ret } = await this.linkAccount(channel as AccountKind);
      const failure = { code: 1, msg: { result: { code: ret } } };
      callGame("onBindResult", signInCode ? { code: 0, msg: "" } : failure);
    },
    // Opens the customer service. It replaces lost sign-in codes, because the game hides "Link Account" once the
    // player is linked.
    ShowAIHelp: async () => {
      const { current } = this.accounts;
      const { support, askHost, lostCode, newCode, noServer, close } = getPhrases();
      const question = current
        ? { text: lostCode, code: current.result.contact, yes: newCode }
        : { text: askHost };
      if (!(await this.showDialog({ title: support, ...question, no: close })) || !current) return;
      const { signInCode } = await this.linkAccount(current.kind);
      if (!signInCode) void this.showDialog({ title: support, text: noServer, no: close });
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

  /** Links the player, and resolves when they have seen their sign-in code. */
  private async linkAccount(kind: AccountKind) {
    const result = await this.accounts.link(kind);
    const { codeTitle, codeUse, codeSaved } = getPhrases();
    if (result.signInCode)
      await this.showDialog({ title: codeTitle, text: codeUse, code: result.signInCode, no: codeSaved });
    return result;
  }

  private async login(kind: AccountKind) {
    const result = kind === "guest" ? await this.accounts.login(kind) : await this.signIn(kind);
    this.endLogin(result);
    const { noStorage, close } = getPhrases();
    if (result.userId && storage.isForbidden)
      void this.showDialog({ title: "Gloops", text: noStorage, no: close });
  }

  /** Signs in with the account of this device, or with a code if there is none. */
  private async signIn(kind: AccountKind): Promise<LoginResult> {
    if (!this.accounts.leadsBack(kind)) {
      const result = await this.accounts.login(kind);
      return result.ret ? this.loginByCode(kind) : result;
    }
    // The player is switching accounts, so they need another one. Without a code, they stay who they are.
    const result = await this.loginByCode(kind);
    return result.userId ? result : this.accounts.login(kind);
  }

  /**
   * Asks for a sign-in code until one is accepted. `text` explains what to enter, and `typed` is the code of
   * the last attempt. If the player leaves, the result is empty.
   */
  private async loginByCode(
    kind: AccountKind,
    text = getPhrases().enterCode,
    typed = "",
  ): Promise<LoginResult> {
    const { signIn, back, wrongCode, tooManyCodes, noServer } = getPhrases();
    const code = await this.askForText({ title: signIn, text, yes: signIn, no: back }, typed);
    if (code === undefined) return {};
    const result = await this.accounts.login(kind, code);
    if (result.userId || result.unreadable) return result;
    const problem = { 1: wrongCode, 2: tooManyCodes }[result.ret ?? 0] ?? noServer;
    return this.loginByCode(kind, problem, code);
  }

  private endLogin(result: LoginResult) {
    callGame("onLoginResult", result);
    if (this.requiresRealNames && result.userId) this.reportRealName();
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
