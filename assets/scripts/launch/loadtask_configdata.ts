import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { retryFailedWindows } from "#scripts/global/windows/retry_failed_windows";
import { CONSENT_WINDOW, needsConsent } from "./consent";
import { DEBUG_LOGIN_KEY, getDebugLoginUrls } from "./debug_login";
import { LoadtaskBase } from "./loadtask_base";

/** Loads the operators' settings, asks for the player's consent, and initializes the account service. */
export class LoadtaskConfigdata extends LoadtaskBase {
  override _TAG = "LoadtaskConfigdata";
  override _gaTag = "config_data";
  override _tips = ["i18n_12091"];

  override onStart() {
    super.onStart();
    // Skip the download if the launch scene has already loaded the configuration.
    if (SystemInfo.loadingJumpClientConfig) {
      this._onSuccess();
      return;
    }
    Notifier.listen(FrameEvent.SYS_UPDATE_CONFIG, this.onGetConfig, this);
    const requestConfig = () => SystemInfo.getRemoteConfig();
    if (DEBUG_MODEL) openWindow("debug_server_window", { closeCallback: requestConfig });
    else requestConfig();
  }

  onGetConfig(changed?: Record<string, unknown>) {
    // Stop listening, because later changes to the settings don't concern this task.
    Notifier.ignore(FrameEvent.SYS_UPDATE_CONFIG, this.onGetConfig, this);
    if (changed) this._onSuccess();
    else this.onError("no configuration");
  }

  /** Asks for the player's consent, before anything that concerns an account. */
  _onSuccess() {
    if (!needsConsent()) return this.chooseLoginUrl();
    // Reopen the window if it fails to load, because the player can't continue without it.
    retryFailedWindows(this, [CONSENT_WINDOW], this.askConsent);
    this.askConsent();
  }

  private askConsent() {
    const callback = this.safeCall(this.chooseLoginUrl);
    openWindow(CONSENT_WINDOW, { callback, ignoreProtocol: true });
  }

  override onSuccess() {
    // Initialize the account service first, because the next tasks log in through it.
    core.SDK.initSDK();
    super.onSuccess();
  }

  /** Continues after a failed download, because there are default settings. */
  override onFailed(error?: unknown) {
    super.onFailed(error);
    this._onSuccess();
  }

  /** Uses the login address that a tester has chosen in the debug menu, if there is one. */
  private chooseLoginUrl() {
    Notifier.ignoreScope(this);
    const url = core.Storage.getItem(DEBUG_LOGIN_KEY, "");
    if (!SystemInfo.switchLoginUrlOpen || !url.startsWith("http") || !getDebugLoginUrls().includes(url)) {
      this.onSuccess();
      return;
    }
    GF.showModal({
      title: "i18n_3",
      content: `是否登录到${url}`,
      showCancel: true,
      cancelText: "i18n_136",
      confirmText: "i18n_27",
      success: this.safeCall(({ confirm }: { confirm?: boolean }) => {
        if (confirm) SystemInfo.loginUrl = url;
        else core.Storage.setItem(DEBUG_LOGIN_KEY, "");
        this.onSuccess();
      }),
    });
  }
}
