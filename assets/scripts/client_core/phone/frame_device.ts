import { type EventArgs, type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { NetworkType } from "#scripts/client_core/modules/enums";
import "#scripts/client_core/modules/frame_event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { createUnsupportedService } from "./unsupported_service";

const TAG = "[DeviceInterface]";

/** Assumed generation of an iOS device whose model is unknown. */
const DEFAULT_IPHONE_GENERATION = 11;
const NAMED_IPHONE_GENERATIONS: Record<string, number> = { XR: 11, XS: 11, X: 10, SE: 9 };

/** Features and speed of the device. Each platform adds what it offers. */
export class DeviceInterface extends createUnsupportedService(TAG, [
  "vibrateLong",
  "vibrateShort",
  "createGameClubButton",
  "createFeedbackButton",
  "listenMemory",
  "hideKeyboard",
  "keepScreenOn",
  "setTimeSpeed",
  "isMicroAppInstalled",
  "showSubscriView",
  "getBatteryInfo",
]) {
  networkType = NetworkType.NONE;
  isNetworkConnected = true;
  /** Speed chosen by a tester: 0 low, 1 mid, 2 high. Below 0, the platform decides. */
  testBenchMarkLevel = -1;
  /** Device information on the desktop test platform. */
  testSystemInfo: Record<string, string> | undefined = {
    platform: "android",
    brand: "未知厂商",
    snsAppVer: "6.6.1",
    model: "未知设备",
    system: "android 10.10",
    sdkVersion: "2.0.0",
  };
  audioEffectArray: unknown[] = [];

  constructor() {
    super();
    core.setModule("Device", this);
    this.keepScreenOn();
    Notifier.listen(FrameEvent.SYS_INIT_CONFIG, this.onInitConfig, this, true);
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, () => this.checkForUD(), this);
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, () => this.setFrameRate(), this);
    Notifier.listen(FrameEvent.ON_GET_NETWORK_TYPE, this.onGetNetworkType, this);
  }

  networkConnected() {
    return this.isNetworkConnected;
  }

  isWifiNetworkType() {
    return this.networkType === NetworkType.WIFI;
  }

  setFrameRate(rate = 0) {
    Engine.setFrameRate(rate > 0 ? rate : this.getLocalFrameRate());
  }

  /** Returns the frame rate that the player has chosen, or the default. */
  getLocalFrameRate(fallback?: number): number {
    return Number(core.Storage.getItem("localFrameRate", fallback ?? this.getDesignFrameRate()));
  }

  getDesignFrameRate() {
    if (this.highBenchMarkLevel()) return SystemInfo.highFrameRate;
    return this.midBenchMarkLevel() ? SystemInfo.midFrameRate : SystemInfo.lowFrameRate;
  }

  highBenchMarkLevel() {
    return this.testBenchMarkLevel === 2;
  }

  midBenchMarkLevel() {
    return this.testBenchMarkLevel === 1;
  }

  lowBenchMarkLevel() {
    return this.testBenchMarkLevel === 0;
  }

  getConfigBenchMarkLevel() {
    return SystemInfo.benchmarkLevelConfig?.[core.UserInfo.model];
  }

  isLowMemory() {
    return false;
  }

  showToast(text: string) {
    core.UIUtils.showTip(text);
  }

  garbageCollect() {
    Engine.garbageCollect();
  }

  supportOgg() {
    return true;
  }

  supportCustomerService() {
    return false;
  }

  supportFeekBack() {
    return false;
  }

  supportLogout() {
    return 0;
  }

  isRunOnRelease() {
    return true;
  }

  openCustomerService(_options?: unknown): boolean | undefined {
    return undefined;
  }

  /**
   * Returns the generation of an iOS device, read from names such as "iPhone XS Max" or "iPhone
   * 11<iPhone12,1>".
   */
  iosVersionLevel() {
    const { model } = core.UserInfo;
    if (!model || model === "Unknown Device") return DEFAULT_IPHONE_GENERATION;
    const code = model.match(/<(\w+,\d)>/)?.[1].match(/\d+/)?.[0];
    const found = code ?? model.match(/\d+|XR|XS|SE|X/)?.[0] ?? "";
    return NAMED_IPHONE_GENERATIONS[found] ?? (Number(found) || DEFAULT_IPHONE_GENERATION);
  }

  checkForUD(_callback?: () => void) {
    Log.ni(TAG, "checkForUD");
  }

  getSystemInfo(): object | undefined {
    Log.ni(TAG, "getSystemInfo");
    return undefined;
  }

  getSystemInfoSync(): object | undefined {
    Log.ni(TAG, "getSystemInfoSync");
    return undefined;
  }

  getLaunchOptionsSync(): object | undefined {
    Log.ni(TAG, "getLaunchOptionsSync");
    return undefined;
  }

  createAudioContext(_url: string, _options?: object): object | null | undefined {
    Log.ni(TAG, "createAudioContext");
    return undefined;
  }

  setClipboardData(_options: { data?: string; success?(): void }) {
    Log.ni(TAG, "setClipboardData");
  }

  navigateToMiniProgram(_options?: unknown) {
    Log.ni(TAG, "navigateToMiniProgram");
  }

  openUrl(_options: { url: string }) {
    Log.ni(TAG, "openUrl");
  }

  exitGameProgram() {
    Log.ni(TAG, "exitGameProgram");
  }

  restartMiniProgram(_options?: unknown) {
    Log.d(TAG, "restartMiniProgram！");
  }

  restartOrExitMiniProgram() {
    Log.ni(TAG, "restartOrExitMiniProgram");
  }

  private onInitConfig() {
    this.setFrameRate();
    this.getSystemInfo();
    this.listenMemory();
  }

  private onGetNetworkType(
    ...[{ networkType, isConnected }]: EventArgs<typeof FrameEvent.ON_GET_NETWORK_TYPE>
  ) {
    this.networkType = networkType;
    if (isConnected === this.isNetworkConnected) return;
    this.isNetworkConnected = isConnected;
    Notifier.trigger(FrameEvent.NETWORK_CONNECT_CHANGED);
  }
}

@regEvent("Device")
class DeviceEvents {
  ON_SYSTEMINFO_UPDATE: EventName;
}

@regSysConfig("Device")
class DeviceSwitches {
  /** Minimum version of the phone app that offers customer service. */
  showAIHelpVer = 999999;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends DeviceEvents {}
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends DeviceSwitches {}
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Device: DeviceInterface;
  }
}
