import { host } from "#engine/host";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { AndAudioContext, type AudioContextOptions } from "./and_audio_context";
import { callHost } from "./and_bridge";
import { DeviceInterface } from "./frame_device";
import "./sdk_event";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";

/** Delay before a restart, in seconds, so that sockets can close and screens can save their data. */
const RESTART_DELAY_SECONDS = 0.3;

/** A phone, accessed through the app that contains the game. */
export class AndDevice extends DeviceInterface {
  override testSystemInfo = undefined;

  override checkForUD(callback?: () => void) {
    callback?.();
  }

  /**
   * Empty, because `SDK.getSystemInfo` requests this information from the phone app, which responds later.
   */
  override getSystemInfo() {
    return {};
  }

  override getSystemInfoSync() {
    return {};
  }

  override getLaunchOptionsSync() {
    return undefined;
  }

  /** Every phone counts as fast unless a tester says otherwise. */
  override highBenchMarkLevel() {
    return this.testBenchMarkLevel < 0 || this.testBenchMarkLevel === 2;
  }

  override getDesignFrameRate() {
    return this.highBenchMarkLevel() ? SystemInfo.highFrameRate : SystemInfo.lowFrameRate;
  }

  override supportOgg() {
    return false;
  }

  override supportLogout() {
    return SystemInfo.logoutSwitch;
  }

  override supportCustomerService() {
    return Number.parseInt(SystemInfo.appVersion, 10) >= SystemInfo.showAIHelpVer;
  }

  override openCustomerService() {
    core.getModule("MinigameSDK", false)?.API.ShowAIHelp("");
    return true;
  }

  override createAudioContext(url: string, options?: AudioContextOptions) {
    try {
      return new AndAudioContext(url, options);
    } catch {
      Log.d("android music error url", url);
      return null;
    }
  }

  override setClipboardData({ data, success }: { data?: string; success?(): void }) {
    callHost("copyText", data);
    success?.();
    core.UIUtils.showTip("i18n_10431");
  }

  override navigateToMiniProgram() {
    core.UIUtils.msgBox({ title: "提示", content: "当前不支持这个功能" });
  }

  override showToast() {}

  override openUrl({ url }: { url: string }) {
    // Show a message instead if the settings contain no address.
    if (/^https?:/i.test(url)) host.openAddress(url);
    else core.UIUtils.showTip("i18n_912");
  }

  override exitGameProgram() {
    callHost("exitGameProgram", "exit");
  }

  override restartMiniProgram() {
    Notifier.trigger(FrameEvent.ON_RESTART);
    Timer.setTimer(this, host.restart, RESTART_DELAY_SECONDS, 0);
  }

  /** Closes the game. A web page then reloads immediately, but a phone app can't restart itself. */
  override restartOrExitMiniProgram() {
    host.restartsAfterExit = true;
    this.exitGameProgram();
  }
}

const unsupported = [
  "vibrateLong",
  "vibrateShort",
  "createGameClubButton",
  "createFeedbackButton",
  "listenMemory",
  "hideKeyboard",
  "keepScreenOn",
] as const;

for (const name of unsupported) {
  AndDevice.prototype[name] = () => Log.d(`android ${name}: Not Supported`);
}
