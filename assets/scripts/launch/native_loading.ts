import { assets } from "#engine/assets/assets";
import { clock } from "#engine/clock";
import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { gameScripts, hallScripts } from "#scripts/client_core/modules/chunks";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Const as GameConst } from "#scripts/global/definitions/const2";
import { openWindow } from "#scripts/global/windows/open_window";
import { retryFailedWindows } from "#scripts/global/windows/retry_failed_windows";
import { CONSENT_WINDOW, needsConsent } from "./consent";
import { HotUpdate } from "./hot_update";
import { LaunchScreen } from "./launch_screen";
import { Launcher } from "./launcher";
import { loadPackedManifest } from "./local_manifest";
import { PersistentDialog } from "./persistent_dialog";
import { ScriptBundles } from "./script_bundles";
import { checkNewAppVersion, checkUpdateErrorAndRestart, hasHotUpdate, onJSError } from "./update_folder";
import { checkNewVersion } from "./version_check";
import { whenTextsLoaded } from "./when_texts_loaded";

declare global {
  /**
   * When the launch scene started, in milliseconds of the device's clock. The hall reports how long the
   * launch took.
   */
  var startGameTime: number;
}

/**
 * Maximum number of seconds until the login scene opens on platforms without updates, even if no
 * configuration has arrived.
 */
const LOGIN_DELAY_SECONDS = 5;

const LOGIN_SCENE = "login";

/**
 * The first scene. It starts the framework. Each configuration that arrives starts the checks before the
 * login scene: new version, consent, notice, update.
 */
@component("nativeLoading")
export class LoginScene extends LaunchScreen {
  static readonly resPath = "native_loading";

  @ncg("top.left.set") setNode: Node;
  @ncg("top.left.service") serviceNode: Node;
  @ncg("top.left.set.inner:but.name:lab") setLab: Label;
  @ncg("top.left.service.inner:but.name:lab") serviceLab: Label;
  @ncg("bottom.app_version:lab") apk_version_bl: Label;

  /** Path of the manifest that came with the app. */
  gameManifestUrl = "";
  /** 1 if an update has restarted the game. */
  isFix = 0;
  readonly question = new PersistentDialog();
  private readonly bundles = new ScriptBundles(this);
  private readonly hotUpdate = new HotUpdate(this);

  override onLoad() {
    super.onLoad();
    globalThis.startGameTime = clock.now();
    this.setNode.active = false;
    this.serviceNode.active = false;
    this.leftNode.active = false;
    Notifier.listen(FrameEvent.GET_NATIVE_SYSTEM_INFO, this.onGetSystemInfo, this);
    Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, this.onLanLoaded, this);
    // Reopen the consent window if it fails to load, because the player can't continue without it.
    retryFailedWindows(this, [CONSENT_WINDOW], this.askConsent);
    if (hasHotUpdate()) Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, onJSError, this);
    void this.showAppVersion();
  }

  override onDestroy() {
    this.question.withdraw();
    super.onDestroy();
  }

  override start() {
    this.progressBar.setProgressTo(0);
    // Only fill half of the bar, because a full one that stands still looks broken. On a slow connection, the
    // game takes longer than this.
    this.progressBar.setProgressTo(0.5, 10, this.showPercent);
    gameScripts.whenLoaded(this.safeCall(this.boot));
  }

  private boot() {
    Notifier.trigger(FrameEvent.SYS_START_BOOT);
    this.isFix = Number.parseInt(core.Storage.getItem(Const.NATIVE_FIX_RESTART, "0"), 10);
    GALog.ga(this.isFix ? GAEvent.c_fix_native_scene : GAEvent.c_native_scene, { stage: GAPropValue.start });
    this.bundles.initBundles(SystemInfo.scriptBundles, () => core.SDK.getSystemInfo());
    this.showVersion();
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, this.onGetConfig, this);
    this.progressBar.setProgressTo(100, 10, this.showPercent);
    if (!core.Frame.IsNativePlatform()) this.scheduleOnce(this.enterLogin, LOGIN_DELAY_SECONDS);
  }

  onGetSystemInfo() {
    const requestConfig = () => SystemInfo.getRemoteConfig();
    const askTester = () => openWindow("debug_server_window", { closeCallback: requestConfig });
    // Wait for the hall's screens, because the window's script loads with them.
    if (DEBUG_MODEL) hallScripts.whenLoaded(this.safeCall(askTester));
    else requestConfig();
    if (core.Frame.IsNativePlatform() && !checkUpdateErrorAndRestart()) checkNewAppVersion();
  }

  onLanLoaded() {
    this.leftNode.active = core.Frame.IsNativePlatform();
    this.setLab.text = "i18n_8000295";
    this.serviceLab.text = "i18n_8000294";
    this.showPublication(true);
    this.showHints();
  }

  // Checks before the login scene. Each new configuration starts with the first one again.

  onGetConfig() {
    checkNewVersion(this, () => this.askConsent());
  }

  private askConsent() {
    if (!this.isAlive) return;
    if (needsConsent()) whenTextsLoaded(this.openConsent, this);
    else this.showNotice();
  }

  private openConsent() {
    openWindow(CONSENT_WINDOW, { callback: () => this.showNotice(), ignoreProtocol: true });
  }

  private showNotice() {
    if (!this.isAlive) return;
    Launcher.checkNotice(this.checkNative);
    this.setNode.active = true;
    this.serviceNode.active = true;
  }

  /** Always the same function, because the notice uses it to recognize that it is already open. */
  readonly checkNative = () => {
    const enterLogin = () => this.enterLogin();
    if (core.Frame.IsNativePlatform()) void this.hotUpdate.startUpd(this.gameManifestUrl, enterLogin);
    else enterLogin();
  };

  enterLogin() {
    if (!this.isAlive) return;
    this.progressBar.setProgressTo(100, 0.9, this.showPercent);
    if (game.scene.name === GameConst.SCENE_NAME.LOGIN) return;
    // Load the scene while the bar fills. If this fails, opening the scene tries again.
    assets.preload(LOGIN_SCENE, "scene").catch(() => {});
    this.scheduleOnce(this.openLogin, 1);
  }

  private openLogin() {
    AssetsLoader.loadScene(LOGIN_SCENE, (error) => {
      // Try again, because the network may have been lost since the page loaded.
      if (error && this.isAlive) this.scheduleOnce(this.openLogin, 1);
    });
  }

  private async showAppVersion() {
    const { version } = (await loadPackedManifest(this.gameManifestUrl)) ?? {};
    if (version && this.isAlive) this.apk_version_bl.text = `v${version}`;
  }
}
