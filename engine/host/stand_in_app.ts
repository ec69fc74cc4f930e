import { storage } from "../storage";
import { type AccountKind, Accounts, type LoginResult } from "./accounts";
import { answer } from "./answer";
import { copyText } from "./copy_text";
import { host } from "./host";
import { phrases } from "./phrases";
import { Store } from "./store";

/** What the phone would show over the game. */
export interface Question {
  title: string;
  text: string;
  /** Without it the player can only wait or refuse. */
  yes?: string;
  no: string;
  /** After so many seconds the answer is yes. */
  seconds?: number;
}

export type Ask = (question: Question) => Promise<boolean>;

/** Seconds of a rewarded video. */
const VIDEO = 5;

/** Grown-up, with nothing to limit. */
const adult = {
  is_adult: 1,
  login_limited_code: 0,
  charge_limited_code: 0,
  pay_limit: 100_000_00,
  remaining_charge: 100_000_00,
};

/**
 * Plays the phone app in a browser: it signs players in at the account service, and the player decides how
 * payments, videos and shares end. What only counts or reports is taken and forgotten.
 */
export class StandInApp {
  private readonly accounts = new Accounts();
  private readonly store = new Store(this.accounts);
  /** The game lets nobody in whose real name is not known. */
  private wantsNames = false;

  constructor(private readonly ask: Ask) {}

  /** Takes the place of `call` of the host. */
  readonly call = (_type: string, method: string, ...texts: string[]) => {
    void this.methods[method]?.(...texts);
  };

  private readonly methods: Record<string, (...texts: string[]) => unknown> = {
    getSystemInfo: () =>
      answer("onGetSystemInfo", {
        appVersion: "22",
        model: "Browser",
        brand: "Web",
        sdkVersion: "1",
        appsFlyerId: "",
        isDebug: "0",
      }),
    initSDK: (settings) => {
      const { loginUrl, surveySwitch } = JSON.parse(settings);
      this.accounts.address = loginUrl;
      this.wantsNames = Boolean(surveySwitch);
    },
    loginHwGuest: () => this.login("guest"),
    loginHwGoogle: () => this.login("google"),
    loginHwFacebook: () => this.login("facebook"),
    loginByYiDun: () => this.login("guest"),
    loginByToken: async (token) => this.endLogin(await this.accounts.loginByToken(token)),
    bindAccount: (channel) =>
      answer(
        "onBindResult",
        this.accounts.bind(channel as AccountKind)
          ? { code: 0, msg: "" }
          : { code: 1, msg: { result: { code: 4 } } },
      ),
    setRealNameAuthentication: () => {
      storage.set(this.placeOfName, "1");
      answer("onSurveyResult", { code: 0 });
      this.tellOfName();
    },
    getPayReq: (product = "", price = "", name = "", _count = "", extraProduct = "", role = "") => {
      const { store, offer, buy, cancel } = phrases();
      const agree = () => this.ask({ title: store, text: offer(name, price), yes: buy, no: cancel });
      return this.store.sell(agree, { product, extraProduct, role });
    },
    // The game asks at each login. The products have no prices of their own here.
    queryAllProductDetail: () => this.store.resume(),
    showAD: async () => {
      const { video, reward, close } = phrases();
      const seen = await this.ask({ title: video, text: reward, no: close, seconds: VIDEO });
      answer("onRewardCallback", { code: seen ? "0" : "1" });
    },
    // Nothing is posted: what the post would say is of no use here.
    shareNative: async () => {
      const { share, invite, cancel } = phrases();
      if (await this.ask({ title: share, text: invite, yes: share, no: cancel }))
        answer("onShareCallback", {});
    },
    checkNotifyAuthor: () => answer("onCheckNotifyAuthor", "1"),
    copyText,
    // A page cannot close itself: it begins anew, and waits. Only this tab does: he may play in another one.
    exitGameProgram: () => {
      if (!host.isWantedBack) history.replaceState(host.language, "");
      host.restart();
    },
  };

  /** A closed game that came back by itself would take the player from where he plays now. */
  async whenWanted() {
    const language: unknown = history.state;
    if (typeof language !== "string") return;
    host.language = language;
    const { closed, start } = phrases();
    await this.ask({ title: "Gloops", text: closed, no: start });
    // Not earlier: browsers load a tab anew that has waited for long.
    history.replaceState(null, "");
  }

  private async login(kind: AccountKind) {
    const result = await this.accounts.login(kind);
    this.endLogin(result);
    const { forgets, close } = phrases();
    if (result.userId && storage.isForbidden) void this.ask({ title: "Gloops", text: forgets, no: close });
  }

  private endLogin(result: LoginResult) {
    answer("onLoginResult", result);
    if (this.wantsNames && result.userId) this.tellOfName();
  }

  private get placeOfName() {
    return `host_name_${this.accounts.current?.result.userId}`;
  }

  private tellOfName() {
    const user_id = this.accounts.current?.result.userId;
    answer("onFreshSurveyInfo", { user_id, verified: Number(storage.get(this.placeOfName) ?? 0), ...adult });
  }
}
