import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { core } from "#scripts/client_core/modules/core_module";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { type LoginMethod, UNREADABLE_ACCOUNT } from "./account_operations";
import { callHost } from "./and_bridge";
import { AccountSDK } from "./frame_sdk";
import type { RealNameInfo } from "./real_name";
import { type LoginData, UserInfo } from "./user_info";

const TOKEN_KEY = "android_storage_token";
const LOGIN_ADDRESS_KEY = "storage_login_url";

/** Delay between logout and restart, in seconds, so that listeners can clean up. */
const RESTART_DELAY_SECONDS = 1;

const HOST_LOGINS: Partial<Record<LoginMethod, string>> = {
  token: "loginByToken",
  guest: "loginHwGuest",
  facebook: "loginHwFacebook",
  google: "loginHwGoogle",
  ziyunying: "loginHwGoogle",
};

/** Fields of a login record that must not be logged, because they give access to the account. */
const SECRET_FIELDS = ["token", "jwttoken", "authorCode", "userPwd", "authInfo", "wxgame_session_key"];

@regSysConfig("AndSDK")
class AccountPages {
  /** Page where players of the `hwGoogle` channel request the deletion of their account. */
  logoffFormUrl = "";
  /** Page where players of other channels request the deletion of their account. */
  logoffUrl = "";
  /** Code of the game on the page for deleting accounts. */
  logoffGameName = "";
  /** Salt of the signature that the page for deleting accounts checks. */
  logoffSalt = "";
}

const omitSecrets = (record?: object | null) =>
  Object.fromEntries(Object.entries(record ?? {}).filter(([name]) => !SECRET_FIELDS.includes(name)));

const isUnreadable = (result: unknown) => Boolean((result as LoginData | undefined)?.unreadable);

/**
 * Whether the service refused the account. An empty result means that it wasn't reached. A user ID means that
 * it accepted the account.
 */
function isRefusal(result: unknown) {
  if (typeof result !== "object" || !result || isUnreadable(result)) return false;
  const { userId, userID } = result as LoginData;
  return Object.keys(result).length > 0 && !userId && !userID;
}

const isIPv4 = (address: string) => {
  const parts = address.split(".");
  return parts.length === 4 && parts.every((part) => /^(\d{1,2}|1\d\d|2[0-4]\d|25[0-5])$/.test(part));
};

/** Signs in and out through the phone app. */
export abstract class AndAccount extends AccountSDK {
  override storage_token = TOKEN_KEY;
  override storage_version = "and_storage_version";
  /** Information from the account service about the player's real identity. */
  abstract surveyInfo: RealNameInfo | undefined;
  /** Data of the login in progress. */
  protected loginData: LoginData | undefined;
  /** 1 while the app has yet to respond to a login. */
  private loginingGame = 0;
  private _loginSuccess: (() => void) | undefined;
  private _loginError: ((reason?: string) => void) | undefined;

  override loginSNS(success: () => void) {
    success();
  }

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

  /**
   * Deletes the token only if the service refused it. Without a token, a guest would start as a new player.
   */
  override onLoginFail(result?: unknown) {
    if (isRefusal(result)) core.Storage.setSecret(TOKEN_KEY, "");
    Notifier.trigger(FrameEvent.NATIVE_SDK_LOGIN_FAIL, result);
    const { _loginError: callback } = this;
    this.endLogin(() => callback?.(isUnreadable(result) ? UNREADABLE_ACCOUNT : undefined));
  }

  /** Finishes the login once it is known that the player is allowed to play. */
  protected abstract checkPlayer(): void;

  protected checkSurveyFinished() {
    Notifier.trigger(FrameEvent.NATIVE_SDK_LOGIN_SUCCESS, this.loginData);
    Notifier.trigger(FrameEvent.SDK_LOGIN_SUCCESS, this.loginData);
    this.endLogin(this._loginSuccess);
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

  override initWebSocketUrl({ tcpsrv }: Pick<LoginData, "tcpsrv">) {
    if (!tcpsrv) return;
    const { ip, port, wsport } = tcpsrv;
    const query = SystemInfo.useMessagePack ? "?base64=0&mask=0&binary=1" : "";
    SystemInfo.webSocketUrl = `${isIPv4(ip) ? "ws" : "wss"}://${ip}:${wsport || port}/${query}`;
    Log.d("webSocketUrl:", SystemInfo.webSocketUrl);
  }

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

  /** Opens the page where players request the deletion of their account. */
  override logoff() {
    if (SystemInfo.channel === "hwGoogle") return core.Device.openUrl({ url: SystemInfo.logoffFormUrl });
    const account = {
      sdkurl: SystemInfo.loginUrl.replace(/\/$/, ""),
      appid: SystemInfo.gameId,
      clientid: SystemInfo.clientId,
      uid: UserInfo.userId,
      roleid: UserInfo.roleId,
      gameid: SystemInfo.gameId,
      cloudid: SystemInfo.cloudId,
      gamename: SystemInfo.logoffGameName,
      certification: this.surveyInfo?.verified ? 1 : 0,
      ischannel: 0,
    };
    const signed = { ...account, vksdktoken: UserInfo.token };
    const createUrl = (fields: object) => `${SystemInfo.logoffUrl}?${ComUtils.dataToUrlStr(fields)}`;
    Log.d("logoff", createUrl(account));
    core.Device.openUrl({ url: createUrl({ ...signed, sign: createSignature(signed) }) });
  }

  private chooseYiDun() {
    this.getToken();
    const hasToken = SystemInfo.autoTokenLogin && UserInfo.token && UserInfo.token !== "undefined";
    return hasToken ? HOST_LOGINS.token : "loginByYiDun";
  }

  private loadToken() {
    UserInfo.token = core.Storage.getSecret(TOKEN_KEY);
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

  private restart() {
    core.Device.restartMiniProgram();
  }
}

/**
 * Signs the fields by their unencoded values, because the service calculates the same signature from those.
 */
function createSignature(fields: Record<string, unknown>) {
  const pairs = Object.keys(fields)
    .sort()
    .map((key) => `${key}=${fields[key]}`);
  return EncodeDecode.hex_md5(pairs.join("&") + SystemInfo.logoffSalt);
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AccountPages {}
}
