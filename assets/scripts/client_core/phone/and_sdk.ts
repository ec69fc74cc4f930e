import { host } from "#engine/host";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { type EventArgs, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog, type GARecord } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { createDeletionUrl } from "./account_deletion";
import { askForNotifications, askForRealName, showNotice } from "./account_dialogs";
import {
  type BindRequest,
  type LoginMethod,
  type StoreProduct,
  UNREADABLE_ACCOUNT,
} from "./account_operations";
import { callHost } from "./and_bridge";
import { sendLogsToHost } from "./and_native_log";
import { ModuleMaps } from "./frame_interface";
import { AccountSDK, type Location } from "./frame_sdk";
import { isRefusal, isUnreadable, omitSecrets } from "./login_result";
import {
  chargeLimitTexts,
  isIdentityNumber,
  loginLimitTexts,
  type RealNameInfo,
  type RealNameResult,
} from "./real_name";
import { loadStoredProducts, type ProductDetail, readPrice, storeProducts } from "./store_price";
import { type LoginData, UserInfo } from "./user_info";

interface HostInfo {
  appVersion: string;
  model?: string;
  brand?: string;
  sdkVersion?: string;
  appsFlyerId?: string;
  isDebug?: string;
}

interface BindResult {
  code: number | string;
  msg?: { result?: { code?: number | string } } | string;
  errMsg?: string;
}

const TOKEN_KEY = "android_storage_token";
const LOGIN_ADDRESS_KEY = "storage_login_url";
const VERIFIED_KEY = "isUserVerified";
const ADULT_KEY = "isUserAdult";

/** Seconds until the player's location is requested again after an empty response. */
const EMPTY_RETRY_SECONDS = 2;
/** Seconds until the player's location is requested again after a failed request. */
const FAILED_RETRY_SECONDS = 10;
/** Delay between logout and restart, in seconds, so that listeners can clean up. */
const RESTART_DELAY_SECONDS = 1;

const HOST_LOGINS: Partial<Record<LoginMethod, string>> = {
  token: "loginByToken",
  guest: "loginHwGuest",
  facebook: "loginHwFacebook",
  google: "loginHwGoogle",
  ziyunying: "loginHwGoogle",
};

/** IDs with which `reportRoleData` reports a player's milestones. */
const ROLE_EVENT_IDS = { createRole: "1", enterGame: "2", levelUp: "3", exitGame: "4" };

/**
 * Properties whose values are appended to an event's name in reports to advertising and analytics services,
 * by event.
 */
const NAME_SUFFIX_PROPERTIES: Record<string, string[]> = {
  c_gift: ["stage", "productId"],
  c_scene_fight: ["maxProgress", "createdDays"],
};

/** Account service of the phone app. The app responds by calling the methods here that begin with "on". */
export class AndSDK extends AccountSDK {
  override storage_token = TOKEN_KEY;
  override storage_version = "and_storage_version";
  appsFlyerId = "";

  /** 1 while the app has yet to respond to a login. */
  private loginingGame = 0;
  /** Data of the login in progress. */
  private loginData: LoginData | undefined;
  private _loginSuccess: (() => void) | undefined;
  private _loginError: ((reason?: string) => void) | undefined;

  /** Information from the account service about the player's real identity. */
  surveyInfo: RealNameInfo | undefined;
  limitLogin: boolean | undefined;
  limitLoginStr = "";
  limitCharge: boolean | undefined;
  limitChargeStr = "";
  /** Whether the player is being asked for their real name. The window resets this when it closes. */
  _showAuthenticate = false;

  private _localProductDetail: ProductDetail[] | undefined;
  private _bindCallback: BindRequest | undefined;
  private checkNotifyCallback: ((allowed: 0 | 1) => void) | undefined;
  private applyNotification = false;
  /** Whether the player has gone to the phone's settings to allow notifications. */
  private isCheckNotification = false;

  constructor() {
    super();
    sendLogsToHost();
    Notifier.listen(FrameEvent.GAME_PLAYER_INIT, sendSupportInfo, this);
  }

  // Start

  override getSystemInfo() {
    callHost("getSystemInfo");
  }

  onGetSystemInfo(info: HostInfo) {
    // Logged as an error, because only errors are printed outside debug mode.
    Log.e("onGetSystemInfo", info);
    SystemInfo.appVersion = info.appVersion;
    UserInfo.model = info.model || "unknown";
    UserInfo.snsSDKVer = info.sdkVersion || "unknown";
    UserInfo.brand = info.brand || "unknown";
    this.appsFlyerId = info.appsFlyerId || "";
    if (info.isDebug === "1") ConsoleTool.updateDebug(true);
    Log.d("appVersion :", info.appVersion);
    Notifier.trigger(FrameEvent.GET_NATIVE_SYSTEM_INFO, true);
  }

  override initSDK() {
    const { clientId, intClientId, appId, gameId, cloudId } = SystemInfo;
    const { loginUrl, surveySwitch, rewardAdId_strength, currency } = SystemInfo;
    const identity = { clientId, intClientId, appId, gameId, cloudId };
    const settings = JSON.stringify({ ...identity, loginUrl, surveySwitch, rewardAdId_strength, currency });
    Log.d("JS initSDK ", settings);
    callHost("initSDK", settings);
    Notifier.listen(FrameEvent.UP_INFO_TO_CHANNEL, this.onRoleEvent, this);
  }

  /** Requests the player's location, and retries until it is known. */
  override requestIPLocInfo() {
    const retryAfter = (seconds: number) => Timer.setTimer(this, this.requestIPLocInfo, seconds, 0);
    HTTP.request(SystemInfo.IPLocUrl, {
      onSuccess: (location?: Location) => {
        if (location && Object.keys(location).length > 0) this.ipLocInfo = location;
        else retryAfter(EMPTY_RETRY_SECONDS);
      },
      onFail: () => retryAfter(FAILED_RETRY_SECONDS),
    });
  }

  // Login

  override loginSNS(success: () => void) {
    success();
  }

  /** Lets the login screen start the login, and calls back when it has ended. */
  override loginGame(success?: () => void, error?: (reason?: string) => void) {
    this._loginSuccess = success;
    this._loginError = error;
    this.loadToken();
    // Otherwise the hall would ask for permission to read the profile, and the settings would hide renaming.
    UserInfo.userInfoScopeState = true;
    Notifier.trigger(FrameEvent.ON_START_LOGIN);
  }

  override continueLoginGame() {
    this.getToken();
  }

  override getToken() {
    if (SystemInfo.coverClearToken) {
      const lastLoginUrl = core.Storage.getItem(LOGIN_ADDRESS_KEY, "");
      Log.d("上次登录地址", lastLoginUrl, "本地登录地址", SystemInfo.loginUrl);
      if (lastLoginUrl !== SystemInfo.loginUrl) core.Storage.setSecret(TOKEN_KEY, "");
    }
    this.loadToken();
    Log.d("token");
  }

  private loadToken() {
    UserInfo.token = core.Storage.getSecret(TOKEN_KEY);
  }

  /**
   * Starts a login, unless one is in progress. The phone app responds with `onLoginResult`. Logins for
   * testers don't need the app.
   */
  override login(_callback?: unknown, loginMethod?: LoginMethod | null) {
    Log.d("and login ", this.loginingGame, loginMethod);
    if (this.loginingGame) return;
    const method = loginMethod === "yidun" ? this.chooseYiDun() : HOST_LOGINS[loginMethod ?? "token"];
    if (!method) return;
    try {
      this.sendLoginJSB(method);
    } catch (error) {
      this.loginingGame = 0;
      Log.e("调用登录失败：", error);
    }
  }

  private chooseYiDun() {
    this.getToken();
    const hasToken = SystemInfo.autoTokenLogin && UserInfo.token && UserInfo.token !== "undefined";
    return hasToken ? HOST_LOGINS.token : "loginByYiDun";
  }

  override sendLoginJSB(method: string) {
    if (SystemInfo.isAccountLogin) return void this.accountLogin();
    if (SystemInfo.isSuperLogin) return this.superLogin();
    this.loginingGame = 1;
    if (method === HOST_LOGINS.token) callHost(method, UserInfo.token);
    else callHost(method);
  }

  override onLoginResult(result?: LoginData) {
    this.loginingGame = 0;
    // Logged as an error, because only errors are printed outside debug mode.
    Log.e("onLoginResult", omitSecrets(result));
    if (!result?.userId && !result?.userID) return this.onLoginFail(result);
    try {
      this.onLoginSuccess(result);
    } catch (error) {
      Log.e("login", "onLoginResult() getError e=", error);
      this.onLoginFail(result);
    }
  }

  override onLoginSuccess(record: LoginData) {
    UserInfo.parseLoginData(record);
    core.Storage.setSecret(TOKEN_KEY, record.token ?? "");
    core.Storage.setItem(LOGIN_ADDRESS_KEY, SystemInfo.loginUrl);
    // With a load-balanced login URL, `LoadtaskGetServerURL` requests the address of the game server instead.
    if (!SystemInfo.loadBalanceServerUrls.includes(SystemInfo.loginUrl)) this.initWebSocketUrl(record);
    this.loginData = record;
    if (SystemInfo.surveySwitch) this.checkPlayer();
    else this.checkSurveyFinished();
    Notifier.trigger(FrameEvent.ON_LOGIN_END);
  }

  override initWebSocketUrl({ tcpsrv }: Pick<LoginData, "tcpsrv">) {
    if (!tcpsrv) return;
    const { ip, port, wsport } = tcpsrv;
    const query = SystemInfo.useMessagePack ? "?base64=0&mask=0&binary=1" : "";
    SystemInfo.webSocketUrl = `${isIPv4(ip) ? "ws" : "wss"}://${ip}:${wsport || port}/${query}`;
    Log.d("webSocketUrl:", SystemInfo.webSocketUrl);
  }

  /** Finishes the login, because the player is allowed to play. */
  private checkSurveyFinished() {
    Notifier.trigger(FrameEvent.NATIVE_SDK_LOGIN_SUCCESS, this.loginData);
    Notifier.trigger(FrameEvent.SDK_LOGIN_SUCCESS, this.loginData);
    this.endLogin(this._loginSuccess);
  }

  /**
   * Deletes the token only if the service refused it. Without a token, a guest would start as a new player.
   */
  override onLoginFail(result?: unknown) {
    if (isRefusal(result)) core.Storage.setSecret(TOKEN_KEY, "");
    Notifier.trigger(FrameEvent.NATIVE_SDK_LOGIN_FAIL, result);
    const { _loginError: callback } = this;
    this.endLogin(() => callback?.(isUnreadable(result) ? UNREADABLE_ACCOUNT : undefined));
  }

  /** Ends the login and calls its callback. The callbacks are cleared first, so that none is called twice. */
  private endLogin(callback: (() => void) | undefined) {
    this.loginData = undefined;
    this._loginSuccess = undefined;
    this._loginError = undefined;
    try {
      callback?.();
    } catch (error) {
      reportException("login", "a callback failed:", error);
    }
  }

  // Real names, and limits for minors. With `surveySwitch` off, the default, no player is asked or limited.

  override onFreshSurveyInfo(info: RealNameInfo) {
    Log.d("onFreshSurveyInfo", info);
    this.surveyInfo = info?.user_id ? info : {};
    if (info?.user_id) {
      core.Storage.setItem(VERIFIED_KEY, Number(info.verified) ? 1 : 0);
      core.Storage.setItem(ADULT_KEY, Number(info.is_adult) ? 1 : 0);
    }
    this.checkLoginLimit();
    this.checkChargeLimit();
    Notifier.trigger(FrameEvent.ONFRESH_SURVEY_INFO, info);
    this.checkPlayer();
  }

  override checkLoginLimit() {
    if (!SystemInfo.surveySwitch) return;
    const code = this.surveyInfo?.login_limited_code;
    this.limitLogin = !isZero(code);
    this.limitLoginStr = loginLimitTexts[String(code)] ?? "";
  }

  override checkChargeLimit() {
    const code = this.surveyInfo?.charge_limited_code;
    this.limitCharge = !isZero(code);
    this.limitChargeStr = chargeLimitTexts[String(code)] ?? "";
  }

  override checkAuthenticationState() {
    if (!SystemInfo.surveySwitch) return true;
    return Boolean(Number(this.surveyInfo?.verified ?? getStoredNumber(VERIFIED_KEY)));
  }

  override isAdult() {
    return getStoredNumber(ADULT_KEY);
  }

  private checkPlayer() {
    this.checkSurveyInfo();
    this.checkForceLogout();
  }

  /**
   * Does nothing until both the login and the information about the player's identity have arrived, in either
   * order. Then asks for the real name if it isn't verified, otherwise finishes the login if the player may
   * play now.
   */
  private checkSurveyInfo() {
    if (!this.surveyInfo?.user_id || !this.loginData) return;
    if (!this.checkAuthenticationState()) this.showAuthenticateTip();
    else if (!this.limitLogin) this.checkSurveyFinished();
  }

  /**
   * If the player isn't allowed to play now, shows the reason. Logs out and closes the game once they have
   * confirmed it.
   */
  override checkForceLogout() {
    if (!SystemInfo.surveySwitch || !this.limitLoginStr || this._showAuthenticate) return;
    showNotice(this.limitLoginStr, () => {
      this.logoutAccount();
      core.Device.exitGameProgram();
    });
  }

  private showAuthenticateTip() {
    if (this._showAuthenticate) return;
    this._showAuthenticate = true;
    // A real name is required: a player who declines is asked again with the next update of the account.
    const decline = () => {
      this._showAuthenticate = false;
    };
    askForRealName(decline, () => this.showAuthenticateWindow());
  }

  override showAuthenticateWindow() {
    Log.d("显示实名认证弹窗");
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hideAll" });
    const param = {
      isShowEdit: true,
      content: "根据国家法律法规要求，游戏用户需使用有效身份证件进行实名认证才能进行游戏",
      title: "实名认证",
    };
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "native_authenticate_window", param });
  }

  override checkAuthenticationID(number: string) {
    return isIdentityNumber(number);
  }

  override setRealNameAuthentication(number: string, name: string) {
    callHost("setRealNameAuthentication", number, name);
  }

  override onSurveyResult(result: RealNameResult) {
    if (isZero(result.code)) {
      Log.d("实名认证成功");
      Notifier.trigger(FrameEvent.NATIVE_AUTHENTICATE_SUCCESS, result);
      core.UIUtils.showTip("i18n_12685");
      return;
    }
    Log.d("实名认证失败：", result.error);
    Notifier.trigger(FrameEvent.NATIVE_AUTHENTICATE_FAIL, result);
    core.UIUtils.msgBox({ title: "i18n_3", content: "i18n_12686", btns: [{ content: "i18n_176" }] });
  }

  onResurveyResult(result: RealNameResult) {
    if (isZero(result.code)) {
      Log.d("重新实名认证成功");
      Notifier.trigger(FrameEvent.NATIVE_REAUTHENTICATE_SUCCESS, result);
      return;
    }
    Log.d("重新实名认证失败：", result.error);
    Notifier.trigger(FrameEvent.NATIVE_REAUTHENTICATE_FAIL, result);
  }

  // Additional ways to sign in

  override bindAccount(request: BindRequest) {
    Log.d("bindAccount", request.channel);
    this._bindCallback = request;
    callHost("bindAccount", request.channel);
  }

  override changeAccount(request: BindRequest) {
    this._bindCallback = request;
    this.showLoading();
    callHost("changeAccount", request.channel);
  }

  onBindResult({ code, msg, errMsg }: BindResult) {
    Log.d("onBindResult", code, msg);
    this.closeLoading();
    const request = this._bindCallback;
    if (!request) return;
    this._bindCallback = undefined;
    if (isZero(code)) {
      // Until the next login sets the real ID, any value shows that the account is linked.
      UserInfo.snsId ||= `${request.channel}${UserInfo.userId}`;
      request.success?.({ code, msg });
    } else {
      if (String(code) === "1") core.UIUtils.showTip(isTaken(msg) ? "i18n_12191" : "failed to bind account!");
      request.fail?.({ errCode: code, errMsg });
    }
    request.complete?.();
  }

  override changeAccountCancleLog(token: string) {
    UserInfo.token = token;
    Log.w("changeAccountCancleLog");
    this.sendLoginJSB("loginByToken");
  }

  // Logout, and deletion of the account

  override logoutAccount(clearToken = true) {
    Notifier.trigger(FrameEvent.UP_INFO_TO_CHANNEL, "exitGame");
    Log.e("logout()", "退出登录");
    if (clearToken) {
      core.Storage.setSecret(TOKEN_KEY, "");
      callHost("logoutAccount");
    }
    Notifier.trigger(FrameEvent.VIEW_EVENT, {
      action: "show",
      name: "loading_window",
      param: { text: "i18n_375", delay: 0.1 },
      uiProps: { hideTime: 3, touchEnabled: true },
    });
    this.onLoginOut();
    Timer.setTimer(this, this.restart, RESTART_DELAY_SECONDS, 0);
  }

  override onLoginOut() {
    Notifier.trigger(FrameEvent.ON_ACCOUNT_LOGOUT);
  }

  private restart() {
    core.Device.restartMiniProgram();
  }

  /** Opens the page where players request the deletion of their account. */
  override logoff() {
    core.Device.openUrl({ url: createDeletionUrl(Boolean(this.surveyInfo?.verified)) });
  }

  // Payment in the phone's store. The game server is notified separately, and delivers the items.

  override createOrder(product: StoreProduct, extra?: { extraProdId?: string }) {
    if (SystemInfo.surveySwitch) {
      if (this.limitCharge) return showNotice(this.limitChargeStr);
      if (this.isBeyondLimit(product)) return showNotice("您的充值超过了限额");
    }
    if (this.getPayingState()) return;
    this.changePayingState();
    const { productId } = product;
    const price = String(SystemInfo.useUSDollar ? product.us_price : product.price);
    const name = core.I18N.getCfgString(product.displayName).trimEnd();
    callHost("getPayReq", productId, price, name, 1, extra?.extraProdId, `roleId:${UserInfo.roleId ?? ""}`);
    GALog.ga(GAEvent.c_gift, { productId, name, stage: GAPropValue.start });
  }

  private isBeyondLimit({ price }: StoreProduct) {
    // Round to whole cents, because 1.1 * 100 is slightly more than 110.
    const cents = Math.round(100 * Number(price));
    const { pay_limit = cents, remaining_charge = cents } = this.surveyInfo ?? {};
    return cents > pay_limit || cents > remaining_charge;
  }

  /** Lets the player choose how to pay. Called if the store offers several ways. */
  onSelectPayType(types: Record<string, string>) {
    Log.d("支付类型===>", JSON.stringify(types));
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "show", name: "native_select_pay", param: types });
  }

  override setPayType(type: string) {
    Log.d("选择支付类型===>", type);
    callHost("setPayType", type);
  }

  override onPayResponse({ errCode, errStr }: { errCode: number | string; errStr?: string }) {
    // Logged as an error, because only errors are printed outside debug mode.
    Log.e("onPayResult", "payInfo", errCode);
    if (!isZero(errCode)) return this.onPayFail(errStr);
    try {
      this.onPaySuccess(errStr);
    } catch (error) {
      Log.e("pay", "onPayResult() getError e=", error);
      this.onPayFail(errStr);
    }
  }

  override onPaySuccess(text?: string) {
    this.endPayment(text);
  }

  override onPayFail(text?: string) {
    this.endPayment(text);
  }

  private endPayment(text?: string) {
    this.payingState = 0;
    if (text) core.UIUtils.showTip(text);
  }

  override queryProductsDetail() {
    Log.d("queryProductsDetail");
    if (this._localProductDetail) return;
    Log.d("call queryProductsDetail");
    callHost("queryAllProductDetail");
  }

  override onQueryAllProductDetails(list?: ProductDetail[]) {
    if (list?.length) storeProducts(list);
    // Without a response from the store, show the prices of the last session.
    this._localProductDetail = list?.length ? list : loadStoredProducts();
  }

  override getProductDetailByProductId(id: string) {
    const detail = this._localProductDetail?.find(({ ourProductId }) => ourProductId === id);
    // The store may list a product without a price.
    return detail?.price ? readPrice(detail.price) : undefined;
  }

  // Notifications

  override checkNotifyAuthor(callback: (allowed: 0 | 1) => void, apply = false) {
    this.checkNotifyCallback = callback;
    this.applyNotification = apply;
    callHost("checkNotifyAuthor", "checkNotifyAuthor");
  }

  onCheckNotifyAuthor(status: number | string) {
    if (Number.parseInt(String(status), 10) >= 1) return this.endNotifyCheck(1);
    if (!this.applyNotification) return;
    askForNotifications(({ cancel }) => {
      if (cancel) return this.endNotifyCheck(0);
      this.isCheckNotification = true;
      callHost("jumpToSystemSetting", "jumpToSystemSetting");
    });
  }

  /** Checks again after a visit to the phone's settings, where the player may have allowed notifications. */
  override checkIsNotification() {
    if (!this.isCheckNotification) return;
    this.isCheckNotification = false;
    callHost("checkNotifyAuthor", "checkNotifyAuthor");
  }

  private endNotifyCheck(allowed: 0 | 1) {
    const callback = this.checkNotifyCallback;
    this.checkNotifyCallback = undefined;
    callback?.(allowed);
  }

  // Videos and shares

  onRewardCallback(result: { code: number | string }) {
    core.RewardedAdManager.onRewardCallback(result);
  }

  onShareCallback() {
    const share = core.getModule("Share", false);
    if (!share?.isShare) return;
    share.shareSuccess = true;
    share.handleSNSShare();
  }

  // Reports to other services

  override nativeGA(record: GARecord) {
    const { event, properties } = record;
    const details = JSON.stringify(properties);
    callHost("nativeGA", event, details);
    if (SystemInfo.AFEvents.length > 0 && !SystemInfo.AFEvents.includes(event)) return;
    const parts = (NAME_SUFFIX_PROPERTIES[event] ?? []).map((name) => properties[name]);
    record.event = [event, ...parts].join("_");
    callHost("appsflyer", record.event, details);
    callHost("firebaseAnalytics", record.event, details);
  }

  onRewardEvent(report: { event: number | string; info?: unknown }) {
    GALog.adRewardEvent(report);
  }

  private onRoleEvent(...[kind]: EventArgs<typeof FrameEvent.UP_INFO_TO_CHANNEL>) {
    this.reportRoleData(ROLE_EVENT_IDS[kind]);
  }

  // Called by the game, but without effect on phones

  override checkSNSSession() {}

  override checkUpLoadOnce() {}

  override uploadUserInfo() {}

  // Offered by the app, but not used by this game

  postPurchaseEvent({ prodPrice, prodId }: { prodPrice: string; prodId: string }) {
    callHost("postPurchaseEvent", prodPrice, prodId, "", "1", "", "android");
  }

  resetRealNameAuthentication(...texts: [string, string, string, string]) {
    callHost("resetRealNameAuthentication", ...texts);
  }

  refreshSurveyInfo() {
    callHost("refreshSurveyInfo");
  }

  getSurveyInfo() {
    callHost("getSurveyInfo");
  }

  checkForUD() {
    host.call("gloops/game/MainActivity", "checkUpdate");
  }

  checkSystemVersion() {
    return Number.parseInt(SystemInfo.systemVersion, 10) >= 13;
  }
}

/** Whether a code is 0, as a number or a string. False if there is no code. */
const isZero = (code: number | string | undefined) => String(code) === "0";

/** Whether another player already uses this account to sign in. */
const isTaken = (msg: BindResult["msg"]) => typeof msg === "object" && String(msg.result?.code) === "4";

const getStoredNumber = (key: string) => Number.parseInt(core.Storage.getItem(key, "0"), 10) || 0;

const isIPv4 = (address: string) => {
  const parts = address.split(".");
  return parts.length === 4 && parts.every((part) => /^(\d{1,2}|1\d\d|2[0-4]\d|25[0-5])$/.test(part));
};

/** Sends the player's identity to the customer service. */
function sendSupportInfo() {
  if (Number.parseInt(SystemInfo.appVersion, 10) < SystemInfo.showAIHelpVer) return;
  core.getModule("MinigameSDK", false)?.API.SetAIHelpUserInfo({
    userId: String(UserInfo.userId),
    userName: UserInfo.userName,
    serverId: String(UserInfo.serverId ?? ""),
    userTags: "",
    customDataJson: "",
  });
}

ModuleMaps.SDK = AndSDK;
