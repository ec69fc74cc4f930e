import { host } from "#engine/host";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { type EventArgs, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { GALog, type GARecord } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import type { BindRequest } from "./account_operations";
import { callHost } from "./and_bridge";
import { sendLogsToHost } from "./and_native_log";
import { AndPayment } from "./and_payment";
import { isZero } from "./and_real_name";
import { ModuleMaps } from "./frame_interface";
import type { Location } from "./frame_sdk";
import { UserInfo } from "./user_info";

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

/** Seconds until the player's location is requested again after an empty response. */
const EMPTY_RETRY_SECONDS = 2;
/** Seconds until the player's location is requested again after a failed request. */
const FAILED_RETRY_SECONDS = 10;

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
export class AndSDK extends AndPayment {
  appsFlyerId = "";
  private _bindCallback: BindRequest | undefined;
  private checkNotifyCallback: ((allowed: 0 | 1) => void) | undefined;
  private applyNotification = false;
  /** Whether the player has gone to the phone's settings to allow notifications. */
  private isCheckNotification = false;

  constructor() {
    super();
    sendLogsToHost();
    Notifier.listen(FrameEvent.GAME_PLAYER_INIT, this.sendSupportInfo, this);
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

  private onRoleEvent(...[kind]: EventArgs<typeof FrameEvent.UP_INFO_TO_CHANNEL>) {
    this.reportRoleData(ROLE_EVENT_IDS[kind]);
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

  private sendSupportInfo() {
    if (Number.parseInt(SystemInfo.appVersion, 10) < SystemInfo.showAIHelpVer) return;
    core.getModule("MinigameSDK", false)?.API.SetAIHelpUserInfo({
      userId: String(UserInfo.userId),
      userName: UserInfo.userName,
      serverId: String(UserInfo.serverId ?? ""),
      userTags: "",
      customDataJson: "",
    });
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

  // Notifications

  override checkNotifyAuthor(callback: (allowed: 0 | 1) => void, apply = false) {
    this.checkNotifyCallback = callback;
    this.applyNotification = apply;
    callHost("checkNotifyAuthor", "checkNotifyAuthor");
  }

  onCheckNotifyAuthor(status: number | string) {
    if (Number.parseInt(String(status), 10) >= 1) return this.endNotifyCheck(1);
    if (!this.applyNotification) return;
    core.UIUtils.showModal({
      title: "i18n_3",
      content: "i18n_13289",
      confirmText: "i18n_13290",
      cancelText: "i18n_136",
      showCancel: true,
      callback: ({ cancel }: { cancel?: boolean }) => {
        if (cancel) return this.endNotifyCheck(0);
        this.isCheckNotification = true;
        callHost("jumpToSystemSetting", "jumpToSystemSetting");
      },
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

  // Called by the game, but without effect on phones

  override checkSNSSession() {}

  override checkUpLoadOnce() {}

  override uploadUserInfo() {}

  // Offered by the app, but not used by this game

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

/** Whether another player already uses this account to sign in. */
const isTaken = (msg: BindResult["msg"]) => typeof msg === "object" && String(msg.result?.code) === "4";

ModuleMaps.SDK = AndSDK;
