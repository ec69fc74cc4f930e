import { clock } from "#engine/clock";
import { FrameEvent, type ShowEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { core } from "#scripts/client_core/modules/core_module";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { BIEventType } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { Propagater } from "./propagate";
import "./sdk_event";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { ShareConfig } from "./share_config";
import { UserInfo } from "./user_info";

@regSysConfig("Share")
class ShareSettings {
  /** Image of a share that the operators haven't configured. */
  defaultShareImage = "";
  /** Salt that is hashed before the values of a query to sign it. The share service uses the same one. */
  sharePrefixSalt = "";
  /** Salt that is hashed after the values of a query to sign it. The share service uses the same one. */
  shareSuffixSalt = "";
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends ShareSettings {}
}

/** One of the two callbacks is called, unless the player logs out during the share. */
interface ShareCallbacks {
  success?(): void;
  fail?(): void;
}

export interface ShareParams extends ShareCallbacks {
  /** Key of the occasion, or a complete share. */
  shareKey?: string | ShareConfig;
  /** Additional values for players who open the share. */
  shareInfo?: Record<string, unknown>;
  rewardKey?: string;
  condition?: unknown;
  notCheckCanShare?: boolean;
  videoPath?: string;
  shareConfig?: ShareConfig;
}

const TOKEN_KEY = "tokenPellin";

/** Seconds that the platform may take to respond while it shows the share. */
const TIMEOUT_SECONDS = 30;
/** Seconds that the platform may take to respond after the player has returned. */
const RETURN_TIMEOUT_SECONDS = 15;

/** Minimum number of seconds away from the game for a share with all friends to count as successful. */
const MIN_AWAY_SECONDS = 3;

const isAwayLongEnough = (seconds: number) => seconds >= SystemInfo.shareCfgTime;

/** Lets the player share the game with friends, and decides whether a share was successful. */
export class ShareInterface {
  static readonly instance = new ShareInterface();

  /** Values of the shared link through which the player last opened the game or returned to it. */
  wxQuery: Record<string, unknown> | null = null;
  isShare = false;
  shareParams: ShareParams | null = null;
  /** A share with all friends at once. Its success only depends on the time away from the game. */
  sharePyqParams: ShareCallbacks | null = null;
  /** Whether the platform reported success. */
  shareSuccess: boolean | undefined;
  /** When the game last went to the background, in milliseconds of the device's clock. */
  startTime = 0;
  /** Seconds away from the game during the share. */
  useTime = 0;
  shareTag: unknown;
  orientResultl: unknown;

  onModuleInitStart() {
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, this.onSysShow, this);
    Notifier.listen(FrameEvent.FRAME_ON_HIDE, this.onSysHide, this);
    Notifier.listen(FrameEvent.ON_ACCOUNT_LOGOUT, this.clean, this);
  }

  initConfig() {
    Propagater.getShareConfig();
  }

  getConfig(key: string): ShareConfig {
    const info = Propagater.getShareConfigInfoAutoWeight()?.[key];
    if (!info) {
      Log.w(`[Share] 没有找到${key}的分享配置，使用默认配置`);
      const sharePicUrl = SystemInfo.defaultShareImage;
      return new ShareConfig("default", { shareContent: "[有人@我]你相信光吗？", sharePicUrl });
    }
    const config = new ShareConfig(key, info);
    config.handleTitleRegExp({ userName: UserInfo.userName });
    return config;
  }

  start(params: ShareParams) {
    // End an earlier share, otherwise its caller would wait forever.
    if (this.isShare) this.end(false);
    const { shareKey = "" } = params;
    const config = typeof shareKey === "string" ? this.getConfig(shareKey) : shareKey;
    params.shareConfig = config;
    this.shareParams = params;
    Log.d("shareConfig::", config.data);
    const query = ComUtils.jsonToQuery(this.createQuery(params, config));
    Log.d("Share.start::");
    Log.d("[Share] before sns share, queryStr is ", query);
    this.isShare = true;
    if (!params.notCheckCanShare && !core.Frame.canShare2SNS()) return this.endWithoutShare(params);
    const { sharePointId = "", shareSchemeId } = config.data;
    GALog.stat(BIEventType.UserShare, String(sharePointId), 1, shareSchemeId);
    this.startTimeout(TIMEOUT_SECONDS);
    this.openShare(params, config, query);
  }

  /**
   * Decides whether the current share was successful, once the platform has responded or the player is back.
   */
  handleSNSShare() {
    if (this.shareParams && !core.Frame.IsBytePlatform()) {
      const { checkShareCallBack: check, shareCfgRate, shareFailTips } = SystemInfo;
      const success = check
        ? Boolean(this.shareSuccess)
        : isAwayLongEnough(this.useTime) || Math.random() >= shareCfgRate;
      Log.d("=== 分享完成断线重连：", check, "shareSuccess", this.shareSuccess);
      if (!success) core.UIUtils.showTip(pickRandom(shareFailTips));
      this.end(success);
    }
    const { sharePyqParams: callbacks } = this;
    if (!callbacks || SystemInfo.checkShareCallBack) return;
    const success = this.useTime >= MIN_AWAY_SECONDS;
    this.clean();
    if (success) callbacks.success?.();
    else callbacks.fail?.();
  }

  clean() {
    Timer.cancelTimer(this, this.onNoAnswer);
    this.wxQuery = null;
    this.shareParams = null;
    this.sharePyqParams = null;
    this.isShare = false;
    this.startTime = 0;
    this.useTime = 0;
    this.shareTag = null;
    this.shareSuccess = false;
    UserInfo.showQuery = null;
  }

  setQuery(query: Record<string, unknown>) {
    this.wxQuery = query;
  }

  setTag(tag: unknown) {
    this.shareTag = tag;
  }

  setOrientQuery(event: unknown) {
    this.orientResultl = event;
  }

  // Signature of a query

  generateShareToken(query: Record<string, unknown>) {
    const keys = Object.keys(query).filter((key) => key !== TOKEN_KEY);
    const pairs = keys.sort().map((key) => `${key}=${query[key]}`);
    const { sharePrefixSalt, shareSuffixSalt } = SystemInfo;
    return EncodeDecode.hex_md5(sharePrefixSalt + pairs.join("") + shareSuffixSalt) || "";
  }

  checkShareToken(query: unknown) {
    if (typeof query !== "object" || query === null) return undefined;
    const values = query as Record<string, unknown>;
    return values[TOKEN_KEY] === this.generateShareToken(values);
  }

  // Background and foreground

  onSysHide() {
    this.startTime = clock.now();
    // Stop the timeout, because no response can arrive while the game is in the background.
    Timer.cancelTimer(this, this.onNoAnswer);
  }

  onSysShow(event: ShowEvent = {}) {
    this.wxQuery = event.query ?? null;
    this.orientResultl = event;
    if (!UserInfo.snsLogined && !this.isShare) return;
    this.useTime = (clock.now() - this.startTime) / 1000;
    Log.d("onSharedShow============== share delay", this.useTime);
    if (this.isShare) this.startTimeout(RETURN_TIMEOUT_SECONDS);
  }

  /** If the game was opened through a friend's invitation, accepts it. */
  handleOrientQuery({ query }: ShowEvent) {
    if (Number(query?.shareMessageToFriendScene) !== SystemInfo.orientKey) return;
    this.orientResultl = null;
    const region = core.getModule("SNSOpenRegion", false);
    if (region?.getOpenDataContext()) region.sendReciveInvite();
  }

  private createQuery({ shareInfo, rewardKey }: ShareParams, config: ShareConfig) {
    const { userId, userName, roleId } = UserInfo;
    const { sharePointId, shareSchemeId } = config.data;
    const query: Record<string, unknown> = {
      ...shareInfo,
      shareId: config.shareId,
      shareRoleId: roleId,
      funcType: config.funcType,
      sharerId: userId,
      timestamp: Math.floor(clock.now() / 1000),
      shareImg: config.image.split("/").pop() || shareInfo?.shareImg,
      sharePointId,
      shareSchemeId,
      rewardKey,
      inviteCode: userId,
      inviteName: userName,
      sourceCode: sharePointId,
      imageType: shareSchemeId,
    };
    // Drop missing values: they aren't sent, so they can't be part of the signature.
    for (const [key, value] of Object.entries(query)) if (value === undefined) delete query[key];
    query[TOKEN_KEY] = this.generateShareToken(query);
    return query;
  }

  private openShare(params: ShareParams, { title, image: imageUrl }: ShareConfig, query: string) {
    const { videoPath } = params;
    // Ignore a response that arrives during the next share.
    const isCurrent = () => this.shareParams === params;
    core.Frame.Share2SNS({
      title,
      imageUrl,
      query,
      ...(videoPath && { videoPath }),
      success: () => {
        Log.d("[Share] core.Frame.Share2SNS success: ");
        if (!isCurrent()) return;
        this.shareSuccess = true;
        if (core.Frame.IsBytePlatform()) this.end(true);
      },
      fail: () => {
        Log.d("[Share] Share2SNS failed: ");
        if (!isCurrent()) return;
        this.shareSuccess = false;
        if (!core.Frame.IsBytePlatform()) return;
        core.UIUtils.showTip("i18n_12693");
        this.end(false);
      },
      complete: () => Log.d("[Share] Share2SNS complete: "),
    });
  }

  /** Ends a share that this version of the app doesn't support. The player gets the reward anyway. */
  private endWithoutShare(params: ShareParams) {
    if (core.Frame.IsBytePlatform()) return this.end(true);
    Notifier.trigger(FrameEvent.SYS_ON_HIDE);
    const callback = () => {
      Notifier.trigger(FrameEvent.SYS_ON_SHOW, { query: {} });
      if (this.shareParams === params) this.end(true);
    };
    // Leave the text's placeholder empty, because its number isn't known here.
    core.UIUtils.msgBox({ title: "i18n_12065", content: "i18n_12328()", callback });
  }

  /** Ends the share. It is cleared first, because the callback may start the next one. */
  private end(success: boolean) {
    const params = this.shareParams;
    this.clean();
    if (success) params?.success?.();
    else params?.fail?.();
  }

  private startTimeout(seconds: number) {
    Timer.setTimer(this, this.onNoAnswer, seconds, 0);
  }

  private onNoAnswer() {
    Log.w("[Share]", "no response");
    this.end(false);
  }
}

const pickRandom = (texts: string[]) => texts[Math.floor(Math.random() * texts.length)] ?? "";

export const Share = ShareInterface.instance;

core.setModule("Share", Share);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Share: ShareInterface;
  }
}
