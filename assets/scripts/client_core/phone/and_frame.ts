import { host, hostEvents, type NetworkKind } from "#engine/host";
import { type ExceptionInfo, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { NetworkType, PlatformEnum } from "#scripts/client_core/modules/enums";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { callHost } from "./and_bridge";
import { AndDevice } from "./and_device";
import { andRewardedAdManager } from "./and_rewarded_ad";
import { FrameInterface, ModuleMaps } from "./frame_interface";
import "#scripts/client_core/network/tcp_event";

const NETWORK_TYPES: Record<NetworkKind, NetworkType> = {
  lan: NetworkType.WIFI,
  mobile: NetworkType.G5,
  none: NetworkType.NONE,
};

type ModalCallback = (answer: unknown) => void;

interface ModalOptions {
  callback?: ModalCallback;
  success?: ModalCallback;
  [option: string]: unknown;
}

/** The phone platform. The phone app calls the game's services through the global `and`. */
export class AndFrame extends FrameInterface {
  override platform = PlatformEnum.And;

  override initAPI() {
    Object.assign(ModuleMaps, { Device: AndDevice, RewardedAdManager: andRewardedAdManager });
    super.initAPI();
  }

  override boot() {
    if (this.booted) return;
    super.boot();
    this.initPlatfrom();
  }

  /** Starts to watch the network, and whether the app is in the foreground. */
  override initPlatfrom() {
    this.updateNetworkType();
    // Check the network type again, because the player may have gone online or changed the network.
    Notifier.listen(FrameEvent.TCP_OPENED, this.updateNetworkType, this);
    Notifier.listen(FrameEvent.TCP_ERROR, this.updateNetworkType, this);
    if (DEBUG_MODEL) hostEvents.on("error", this.onScriptError, this);
    hostEvents.on("hide", () => this.onHide(null), this);
    hostEvents.on("show", this.onReturn, this);
    this.isForeground = true;
    this.inited = true;
  }

  updateNetworkType() {
    const networkType = NETWORK_TYPES[host.getNetworkKind()];
    Notifier.trigger(FrameEvent.ON_GET_NETWORK_TYPE, {
      isConnected: networkType !== NetworkType.NONE,
      networkType,
    });
  }

  /** Opens a message box with the given options, or with a title, a text and a callback. */
  override showModal(...args: unknown[]) {
    const [options, content, callback] = args;
    if (args.length > 1 || typeof options !== "object") {
      return core.UIUtils.msgBox({ title: options, content, callback } as ModalOptions);
    }
    const modal = options as ModalOptions;
    core.UIUtils.msgBox({ ...modal, callback: modal.callback ?? modal.success });
  }

  override setSubMessage(_kind: unknown, callback: (allowed: 0 | 1) => void, apply: boolean) {
    Log.d("消息订阅");
    core.SDK.checkNotifyAuthor(callback, apply);
  }

  override canShare2SNS() {
    return !(Number.parseInt(SystemInfo.appVersion, 10) < SystemInfo.shareVer);
  }

  /** Shares the content from the settings. The caller's options are ignored. */
  override Share2SNS() {
    const { content, imageUrl, quote, tag, pageID, ref } = SystemInfo.nativeShareConfig;
    const post = { content, imageUrl, quote, tag, pageID, ref };
    Log.d("JS shareNative ", post);
    callHost("shareNative", JSON.stringify(post));
  }

  override dealOthersLogin() {
    core.Device.restartMiniProgram();
    return true;
  }

  override onShowReport() {}

  override getSubscriSetting() {}

  override addColorSign() {}

  override saveAppToDesktop() {}

  private onReturn() {
    this.updateNetworkType();
    this.onShow({ scene: 1001, query: {} });
    // Don't reconnect if the server has ended the login: that is up to the login code or the player.
    if (core.UserInfo.gameEnter && !core.SDK.isLogout) core.TCP.reconnet();
  }

  private onScriptError({ message, stack }: ExceptionInfo) {
    Notifier.trigger(FrameEvent.ON_GAME_EXCEPTION, { message, stack });
  }
}

declare global {
  /** The phone app calls the game's services through this object. */
  var and: AndFrame | undefined;
}

if ($platform === PlatformEnum.And) globalThis.and = new AndFrame();
