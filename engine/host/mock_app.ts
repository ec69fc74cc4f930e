import { storage } from "../storage";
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
    loginHwGuest: () => this.login(() => this.signInGuest()),
    loginHwGoogle: () => this.login(() => this.signIn("google")),
    loginHwFacebook: () => this.login(() => this.signIn("facebook")),
    loginByYiDun: () => this.login(() => this.signInGuest()),
    loginByToken: (token) => this.login(() => this.continueLogin(this.accounts.loginByToken(token))),
    // The game restarts right after this.
    logoutAccount: () => {
      host.unfinishedWork = this.leave();
    },
    bindAccount: async () => {
      const isLinked = await this.createCode();
      callGame("onBindResult", isLinked ? { code: 0, msg: "" } : { code: 1, msg: "" });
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
      if (!(await this.createCode())) void this.showDialog({ title: support, text: noServer, no: close });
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

  /** Creates a sign-in code. Resolves to true when the player has seen it, or to false if there is none. */
  private async createCode() {
    const { codeUse, codeSaved } = getPhrases();
    return this.showCode(await this.accounts.createCode(), codeUse, codeSaved);
  }

  /** Shows the sign-in code of the result, if there is one. */
  private async showCode({ signInCode, address = "" }: LoginResult, text: string, no: string) {
    if (!signInCode) return false;
    const code = codeLink.create(address, signInCode);
    await this.showDialog({ title: getPhrases().codeTitle, text, code, no });
    return true;
  }

  /** Signs the player out, and shows them how to come back. */
  private async leave() {
    const { lastCode, close } = getPhrases();
    await this.showCode(await this.accounts.leave(), lastCode, close);
  }

  /** Signs in with the code in the page's address, if there is one, or else with `signIn`. */
  private async login(signIn: () => Promise<LoginResult>) {
    const lastId = this.accounts.current?.result.userId;
    const code = codeLink.read();
    let result = code ? await this.loginByCode("guest", code) : {};
    if (code) codeLink.remove();
    if (!result.userId) result = await signIn();
    this.endLogin(result);
    const { noStorage, close } = getPhrases();
    if (result.userId && storage.isForbidden)
      void this.showDialog({ title: "Gloops", text: noStorage, no: close });
    // The game can't change its player while it runs.
    if (lastId && result.userId && result.userId !== lastId) host.restart();
  }

  private async signInGuest(): Promise<LoginResult> {
    const { leftPlayer } = this.accounts;
    const { lastOrNew, newPlayer, back } = getPhrases();
    const question = { title: "Gloops", text: lastOrNew, yes: newPlayer, no: back };
    const goesBack = leftPlayer && !(await this.showDialog(question));
    return this.continueLogin(
      goesBack ? this.accounts.loginByToken(leftPlayer) : this.accounts.login("guest"),
    );
  }

  /** Signs in with an account of this device, or with a code if there is none. */
  private async signIn(kind: AccountKind): Promise<LoginResult> {
    const result = await this.accounts.login(kind);
    return result.ret ? this.askForCode(kind) : result;
  }

  /** Asks for a sign-in code if the browser's login has ended. Without a code, a new player starts. */
  private async continueLogin(login: Promise<LoginResult>): Promise<LoginResult> {
    const result = await login;
    if (result.ret !== Refusal.Unknown) return result;
    const { signedOut, newPlayer } = getPhrases();
    const player = await this.askForCode("guest", signedOut, newPlayer);
    return player.userId ? player : this.accounts.startOver();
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
  private async loginByCode(kind: AccountKind, code: string, no?: string): Promise<LoginResult> {
    const result = await this.accounts.loginByCode(kind, code);
    if (result.userId) return result;
    const { signIn, otherPlayer, back, wrongCode, tooManyCodes, noServer } = getPhrases();
    if (result.ret === Refusal.OtherPlayer) {
      if (!(await this.showDialog({ title: signIn, text: otherPlayer, yes: signIn, no: back }))) return {};
      await this.leave();
      return this.loginByCode(kind, code, no);
    }
    const problems = { [Refusal.Unknown]: wrongCode, [Refusal.TooManyCodes]: tooManyCodes };
    return this.askForCode(kind, result.ret ? problems[result.ret] : noServer, no, code);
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
