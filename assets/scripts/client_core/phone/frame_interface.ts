import { clock } from "#engine/clock";
import { FrameEvent, type ShowEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { SocketTask } from "#scripts/client_core/network/frame_socket";
import { TCPInterface } from "#scripts/client_core/network/frame_tcp";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { DeviceInterface } from "./frame_device";
import { RewardedAdManagerInterface } from "./frame_rewarded_ad";
import { AccountSDK } from "./frame_sdk";
import { SNSUserInfoInterface } from "./frame_sns_info";
import { StorageInterface } from "./frame_storage";
import {
  BridgesInterface,
  FileSystemInterface,
  RecorderManagerInterface,
  SNSOpenRegionInterface,
  VideoManagerInterface,
} from "./idle_services";
import { createUnsupportedService } from "./unsupported_service";

const TAG = "[FrameInterface]";

interface ServiceClass {
  new (): object;
  /** Modules of the framework create their singleton themselves. */
  initInstance?(type: new () => object): object;
}

/**
 * Platform services in order of creation. A platform replaces classes with its own before the services are
 * created.
 */
export const ModuleMaps: Record<string, ServiceClass> = {
  Bridges: BridgesInterface,
  Device: DeviceInterface,
  Storage: StorageInterface,
  FileSystem: FileSystemInterface,
  RewardedAdManager: RewardedAdManagerInterface,
  SDK: AccountSDK,
  SNSUserInfo: SNSUserInfoInterface,
  TCP: TCPInterface,
  VideoManager: VideoManagerInterface,
  SNSOpenRegion: SNSOpenRegionInterface,
  RecorderManager: RecorderManagerInterface,
};

const MISSING_OPERATIONS = [
  "onError",
  "addShortcut",
  "checkShortcut",
  "setShouYiSubMessage",
  "openAwemeUserProfile",
  "resetShareTimeLine",
  "getSubAlwaysState",
  "getSetting",
  "openSetting",
  "openSubscirSetting",
  "subscribeAppMsg",
  "addRecentColorSign",
  "addToFavorites",
  "applyAddToMyApps",
  "isAddedToMyApps",
  "setMessageToFriendQuery",
  "onShareMessageToFriend",
  "getUserInteractiveStorage",
  "openActivity",
  "openGameClub",
] as const;

const DEFAULT_RETURN_VALUES = {
  isShowMoreGame: false,
  isShowTencentJoyClubGift: false,
  isShowWebUrlShare: false,
  canAddRecentColorSign: false,
  isShowSqVip: false,
  isShowRecordNode: false,
  isOtherGame: false,
  isShowMajiaPaySys: true,
  isColorSignExistSync: 2,
  upInfoToChannel: undefined,
  setChargeToChannel: undefined,
  showFavoriteGuideTip: undefined,
  showFavoriteGuideBar: undefined,
  sendMsgToChannel: undefined,
  checkTTSidebar: undefined,
  toTTSidebar: undefined,
};

/**
 * Codes for which `isSceneApplicationCode` returns true. By such a code, a platform reports how the game was
 * opened.
 */
const APPLICATION_SCENES = [1047, 1048, 1049];

/**
 * The platform that runs the game: creates its services, and tells which platform it is. The only instance is
 * `core.Frame`.
 */
export class FrameInterface extends createUnsupportedService(
  TAG,
  [...MISSING_OPERATIONS],
  DEFAULT_RETURN_VALUES,
) {
  /** The same object as `core.Frame`. Null until the platform has been created. */
  static FrameInstance: FrameInterface | null = null;

  platform = "";
  booted = false;
  bootTime = 0;
  isForeground = false;
  /** Whether the platform's events are connected. Before that, returning to the game doesn't reconnect. */
  inited = false;
  /**
   * Account name that a tester has chosen. Sent with the login if the account has no ID on a social platform.
   */
  SNSLoginCode = "";
  SNSLoginCodeDebug = false;
  private isModelDataRequested = false;

  constructor() {
    super();
    FrameInterface.FrameInstance = this;
    core.setModule("Frame", this);
    this.initAPI();
    this.boot();
  }

  initAPI() {
    for (const [name, type] of Object.entries(ModuleMaps)) {
      const service = type.initInstance ? type.initInstance(type) : new type();
      Object.assign(this, { [name]: service });
    }
  }

  boot() {
    if (this.booted) return;
    this.booted = true;
    this.bootTime = clock.now();
    Log.step("boot:start", this.bootTime);
    this.onChannelMsg();
    Log.step("boot:finish");
  }

  onShow(event: ShowEvent) {
    this.isForeground = true;
    Notifier.trigger(FrameEvent.FRAME_ON_SHOW, event);
  }

  onHide(event: unknown) {
    this.isForeground = false;
    Notifier.trigger(FrameEvent.FRAME_ON_HIDE, event);
  }

  IsPlatform(platform: string) {
    return $platform === platform;
  }

  IsAndPlatform() {
    return this.IsPlatform(PlatformEnum.And);
  }

  IsiOSPlatform() {
    return this.IsPlatform(PlatformEnum.IOS);
  }

  IsWebTestPlatform() {
    return this.IsPlatform(PlatformEnum.WebTest);
  }

  IsWechatPlatform() {
    return this.IsPlatform(PlatformEnum.Wechat);
  }

  IsQQPlatform() {
    return this.IsPlatform(PlatformEnum.QQ);
  }

  IsBytePlatform() {
    return this.IsPlatform(PlatformEnum.Byte);
  }

  IsH5Platform() {
    return this.IsPlatform(PlatformEnum.H5);
  }

  IsHuaweiPlatform() {
    return this.IsPlatform(PlatformEnum.HUAWEI);
  }

  IsNativePlatform() {
    return this.IsAndPlatform() || this.IsiOSPlatform();
  }

  IsWechatPCPlatform() {
    return this.IsWechatPlatform() && ["windows", "mac"].includes(core.UserInfo.platform ?? "");
  }

  IsWxPcPlatform() {
    return this.IsWechatPlatform() && !/Mobi/.test(globalThis.navigator?.userAgent ?? "");
  }

  isSupportWebView() {
    return SystemInfo.webview;
  }

  isValids(...objects: ({ isValid: boolean } | null | undefined)[]) {
    return objects.length > 0 && objects.every((object) => object?.isValid);
  }

  printStack() {
    if (DEBUG_MODEL) Log.d("[Print Stack]: ", new Error().stack);
  }

  /** Calls back with 1 if the text can't be a name. */
  checkTouchyWords(text: string, callback: (refused: 0 | 1) => void) {
    callback(text.trim() === "" ? 1 : 0);
  }

  /**
   * Requests the player's location and loads the available shares. Only the first successful call has an
   * effect.
   */
  requestModelDatas() {
    if (this.isModelDataRequested) return;
    try {
      core.SDK.requestIPLocInfo();
      core.Share.initConfig();
      this.isModelDataRequested = true;
    } catch {
      // Ignore the error, because the next call tries again.
    }
  }

  createSocketTask(address: string, dataType?: BinaryType) {
    return new SocketTask(address, dataType);
  }

  isSceneApplicationCode(scene: number) {
    return APPLICATION_SCENES.includes(scene);
  }

  canRecharge() {
    Log.ni(TAG, "canRecharge");
    return true;
  }

  encryptionParam() {
    Log.ni(TAG, "encryptionParam");
    return "";
  }

  canShare2SNS() {
    return false;
  }

  dealOthersLogin() {
    return false;
  }

  onChannelMsg() {}

  initPlatfrom() {
    Log.ni(TAG, "initPlatfrom");
  }

  showModal(..._args: unknown[]) {
    Log.ni(TAG, "showModal");
  }

  Share2SNS(_options?: unknown) {
    Log.ni(TAG, "Share2SNS");
  }

  setSubMessage(..._args: unknown[]) {
    Log.ni(TAG, "setSubMessage");
  }

  onShowReport() {
    Log.ni(TAG, "onShowReport");
  }

  getSubscriSetting() {
    Log.ni(TAG, "getSubscriSetting");
  }

  addColorSign() {
    Log.ni(TAG, "addColorSign");
  }

  saveAppToDesktop() {
    Log.ni(TAG, "saveAppToDesktop");
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Frame: FrameInterface;
  }
}
