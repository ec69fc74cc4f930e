import { host } from "#engine/host";
import { storage } from "#engine/storage";
import type { Accounts, LoginResult } from "./accounts";
import { callGame } from "./call_game";
import { codeLink } from "./code_link";
import { copyText } from "./copy_text";
import type { AskForText, ShowDialog } from "./native_dialog";
import { getPhrases } from "./phrases";
import { LinkResult, SignInDialogs } from "./sign_in_dialogs";
import { Store } from "./store";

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
  private readonly dialogs: SignInDialogs;
  private readonly accounts: Accounts;
  private readonly store: Store;
  /** Whether the game only admits players with a verified real name. */
  private requiresRealNames = false;

  constructor(
    private readonly showDialog: ShowDialog,
    askForText: AskForText = async () => undefined,
  ) {
    this.dialogs = new SignInDialogs(showDialog, askForText);
    this.accounts = this.dialogs.accounts;
    this.store = new Store(this.accounts);
  }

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
    loginHwGuest: () => this.login(() => this.accounts.login("guest")),
    loginHwGoogle: () => this.login(() => this.accounts.login("google")),
    loginHwFacebook: () => this.login(() => this.accounts.login("facebook")),
    loginByYiDun: () => this.login(() => this.accounts.login("guest")),
    loginByToken: (token) => this.login(() => this.accounts.loginByToken(token)),
    // The game restarts right after this.
    logoutAccount: () => {
      host.unfinishedWork = this.dialogs.confirmSignOut();
    },
    bindAccount: async () => {
      const { codeTitle: title, codeFor: text, back: no } = getPhrases();
      callGame("onBindResult", { code: await this.dialogs.showNewCode({ title, text, no }), msg: "" });
    },
    // Opens the customer service, where players replace a lost sign-in code. They get their first one from "Link
    // Account", which the game then hides.
    ShowAIHelp: async () => {
      const { snsId, contact: code } = this.accounts.current ?? {};
      const { support: title, askHost, lostCode, noServer, close: no } = getPhrases();
      if (!snsId) return this.showDialog({ title, text: askHost, code, no });
      const result = await this.dialogs.showNewCode({ title, text: lostCode, code, no });
      if (result === LinkResult.Failed) await this.showDialog({ title, text: noServer, code, no });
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

  /** Signs in with the code in the page's address, or else by `signIn`. Reports the result to the game. */
  private async login(signIn: () => Promise<LoginResult>) {
    const lastId = this.accounts.current?.userId;
    const code = codeLink.read();
    // At a shared computer, players leave out the code after "#", because the browser would remember it.
    const fields = code ? { guest: "link" as const, code } : code === "" && (await this.dialogs.askForCode());
    const result = await (fields ? this.accounts.signIn("guest", fields) : signIn());
    if (fields) codeLink.remove();
    callGame("onLoginResult", result);
    if (!result.userId) return;
    if (this.requiresRealNames) this.reportRealName();
    // The game can't change its player while it runs.
    if (lastId && result.userId !== lastId) return host.restart();
    const { noStorage, close } = getPhrases();
    if (!lastId && !result.isKept) void this.showDialog({ title: "Gloops", text: noStorage, no: close });
  }

  private get realNameKey() {
    return `host_name_${this.accounts.current?.userId}`;
  }

  private reportRealName() {
    const user_id = this.accounts.current?.userId;
    callGame("onFreshSurveyInfo", {
      user_id,
      verified: Number(storage.get(this.realNameKey) ?? 0),
      ...ADULT_VERIFICATION,
    });
  }
}
