import { scheduler } from "#engine/scheduler";
import { core } from "#scripts/client_core/modules/core_module";
import { UNREADABLE_ACCOUNT } from "#scripts/client_core/phone/account_operations";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Launcher } from "./launcher";
import { getErrorText, LoadtaskBase } from "./loadtask_base";
import { askToRetry } from "./task_question";

/** Maximum number of times that the load tasks may go back to the social login. */
const MAX_STEPS_BACK = 9;

/**
 * Signs in to the account service. There is no time limit, because the player may have to choose how to sign
 * in.
 */
export class LoadtaskSDKLogin extends LoadtaskBase {
  override _TAG = "LoadtaskSDKLogin";
  override _gaTag = "sdk_login";
  override _tips = ["i18n_12090"];

  override onStart() {
    super.onStart();
    this.print("登录SDK");
    core.SDK.loginGame(
      this.safeCall(this._onSuccess),
      this.safeCall(this.onError),
      this.safeCall(this.onBan),
    );
  }

  _onSuccess() {
    if (SystemInfo.blockServerDownLogin && Launcher.isServerDown) {
      // Check again for maintenance, because the account is known now, and maintenance doesn't keep testers
      // out.
      Launcher.checkStopServer(SystemInfo);
      if (Launcher.isServerDown) Log.w(this._TAG, "停服中，无法进入游戏");
    }
    // Continue even during maintenance, which pauses the queue: the next task waits until maintenance is
    // over.
    this.onSuccess();
  }

  /** Handles a failed login. `isSNSError` means that the social login has to be repeated. */
  override onError(error?: unknown, isSNSError = false) {
    const queue = this._taskManager;
    if (isSNSError && queue && queue.retryTimes < MAX_STEPS_BACK) {
      queue.retryTimes++;
      this.snsOnPre();
      return;
    }
    super.onError(error);
    GALog.uploadLogTimely(getErrorText(error), "err_sdk_login");
  }

  override onFailed(error?: unknown) {
    super.onFailed(error);
    const content = error === UNREADABLE_ACCOUNT ? "i18n_31030006" : undefined;
    askToRetry(this.safeCall(this.onStart), content);
  }

  /** Meant for banned players, but no account service calls it. */
  onBan(_info?: unknown) {}

  /** Goes back to the social login, which is the task right before this one. */
  snsOnPre() {
    scheduler.once(this, this.stepBack, 1);
  }

  /** Not in use. Repeats the social login, for account services that detect an invalid one themselves. */
  onSNSError(error?: unknown) {
    if (this._taskManager) this.snsOnPre();
    GALog.uploadLogTimely(getErrorText(error), "err_sns_code");
  }

  private stepBack() {
    this._taskManager?.pre();
  }
}
