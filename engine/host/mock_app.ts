import { storage, vault } from "../storage";
import {
  Accounts,
  createGuestLogin,
  createPlayerLogin,
  type LoginFields,
  type LoginResult,
  Refusal,
} from "./accounts";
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

/** Results of "Link Account" that the game knows. It shows an error only for the second one. */
enum LinkResult {
  Linked = 0,
  Failed = 1,
  Canceled = 2,
}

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
  private readonly accounts: Accounts = new Accounts((refusal, fields) => this.askToSignIn(refusal, fields));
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
    loginHwGuest: () => this.login(() => this.accounts.login("guest")),
    loginHwGoogle: () => this.login(() => this.accounts.login("google")),
    loginHwFacebook: () => this.login(() => this.accounts.login("facebook")),
    loginByYiDun: () => this.login(() => this.accounts.login("guest")),
    loginByToken: (token) => this.login(() => this.accounts.loginByToken(token)),
    // The game restarts right after this.
    logoutAccount: () => {
      host.unfinishedWork = this.confirmSignOut();
    },
    bindAccount: async () => {
      const { codeTitle: title, codeFor: text, back: no } = getPhrases();
      callGame("onBindResult", { code: await this.showNewCode({ title, text, no }), msg: "" });
    },
    // Opens the customer service, where players replace a lost sign-in code. They get their first one from "Link
    // Account", which the game then hides.
    ShowAIHelp: async () => {
      const { snsId, contact: code } = this.accounts.current?.result ?? {};
      const { support: title, askHost, lostCode, noServer, close: no } = getPhrases();
      if (!snsId) return this.showDialog({ title, text: askHost, code, no });
      const result = await this.showNewCode({ title, text: lostCode, code, no });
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

  /** Asks whether the current player wants a new sign-in code, and shows it until they have saved it. */
  private async showNewCode({
    text,
    ...question
  }: Omit<DialogOptions, "text"> & { text: (name: string) => string }): Promise<LinkResult> {
    const { codeTitle: title, newCode, codeUse, sharedComputer, codeSaved, newPlayer } = getPhrases();
    const { userId, ret, name } = await this.accounts.checkLogin();
    if (ret) {
      // The new page opens the player of the other tab, or asks for the latest code.
      host.restart();
      return LinkResult.Canceled;
    }
    if (!userId) return LinkResult.Failed;
    if (!(await this.showDialog({ ...question, text: text(name || newPlayer), yes: newCode })))
      return LinkResult.Canceled;
    const signInCode = await this.accounts.createCode();
    if (!signInCode) return LinkResult.Failed;
    // Otherwise the game would reconnect with a login that the new code ends.
    this.reportLogin();
    const code = codeLink.create(this.accounts.current?.result.address ?? "", signInCode);
    const isSaved = this.showDialog({ title, text: `${codeUse} ${sharedComputer}`, code, no: codeSaved });
    // Use the code while it is on the screen, because players may write it down, and then close the page.
    const result = await this.accounts.useCode(signInCode);
    await isSaved;
    // Another code may have replaced this one in the meantime.
    return result.ret === Refusal.Unknown ? LinkResult.Failed : LinkResult.Linked;
  }

  /** Signs out the current player. If they have a sign-in code, says first that they will need it. */
  private async confirmSignOut() {
    const { needsCode, signOut, stillSignedIn, back, close } = getPhrases();
    const question = { title: signOut, text: needsCode, yes: signOut, no: back };
    const isAgreed = !this.accounts.current?.result.snsId || (await this.showDialog(question));
    const { userId, ret } = isAgreed ? await this.accounts.signOut() : {};
    if (userId) return;
    // Let the game continue with the same player when it restarts, instead of asking how to sign in.
    await vault.set(LEFT_ACCOUNT_KEY, "");
    if (isAgreed && !ret) await this.showDialog({ title: "Gloops", text: stillSignedIn, no: close });
  }

  /** See the constructor of `Accounts`. */
  private async askToSignIn(refusal: LoginResult, fields: LoginFields): Promise<LoginFields | undefined> {
    const { ret, players = [], name, lastName } = refusal;
    const { whoPlays, enterCodeToGoOn, haveCode, newPlayer, wrongCode, noServer } = getPhrases();
    if (ret === Refusal.Question)
      return (await this.confirmPlayer(name, lastName)) ? { ...fields, agreed: "1" } : createGuestLogin();
    if (fields.code !== undefined) return this.askForCode(ret ? wrongCode : noServer, fields.code);
    if (!ret) return undefined;
    const yes = [...labelPlayers(players), haveCode];
    const text = players.length > 0 ? whoPlays : enterCodeToGoOn;
    const choice = await this.showDialog({ title: "Gloops", text, yes, no: newPlayer });
    if (!choice) return createPlayerLogin();
    const player = players[choice - 1];
    return player ? { guest: "known", userId: String(player.userId) } : this.askForCode();
  }

  /** Asks whether to open the player `name`, and to sign out `lastName`, if set. */
  private async confirmPlayer(name = "", lastName?: string) {
    const { newPlayer, signIn, openPlayer, replacePlayer, back } = getPhrases();
    const options = lastName
      ? { text: replacePlayer(lastName, name || newPlayer), no: back }
      : { text: openPlayer(name || newPlayer), no: newPlayer };
    return this.showDialog({ title: signIn, ...options, yes: signIn });
  }

  /** Asks for a sign-in code. If the player goes back, they choose again who is playing. */
  private async askForCode(text = getPhrases().enterCode, typed = ""): Promise<LoginFields> {
    const { signIn, back } = getPhrases();
    const code = await this.askForText({ title: signIn, text, yes: signIn, no: back }, typed);
    return code === undefined ? { guest: "new" } : { guest: "known", code: codeLink.parse(code) };
  }

  /** Signs in with the code in the page's address, or else by `signIn`. Reports the result to the game. */
  private async login(signIn: () => Promise<LoginResult>) {
    const lastId = this.accounts.current?.result.userId;
    const code = codeLink.read();
    // At a shared computer, players leave out the code after "#", because the browser would remember it.
    const fields = code ? { guest: "link", code } : code === "" && (await this.askForCode());
    const result = await (fields ? this.accounts.signIn("guest", fields) : signIn());
    if (fields) codeLink.remove();
    if (!result.userId) return callGame("onLoginResult", result);
    this.reportLogin();
    // The game can't change its player while it runs.
    if (lastId && result.userId !== lastId) return host.restart();
    const { noStorage, close } = getPhrases();
    if (!result.isKept) void this.showDialog({ title: "Gloops", text: noStorage, no: close });
  }

  /** Reports the current login to the game. */
  private reportLogin() {
    callGame("onLoginResult", this.accounts.current?.result);
    if (this.requiresRealNames) this.reportRealName();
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

/** Returns the players' names. If some are equal, they get the time when the player was last online. */
function labelPlayers(players: NonNullable<LoginResult["players"]>) {
  return players.map(({ name, lastSeen }) => {
    if (players.filter((player) => player.name === name).length === 1) return name;
    const time = new Date(lastSeen * 1000).toLocaleString([], { dateStyle: "short", timeStyle: "short" });
    return `${name} (${time})`;
  });
}
