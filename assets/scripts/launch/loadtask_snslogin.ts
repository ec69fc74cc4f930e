import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { getErrorText, LoadtaskBase } from "./loadtask_base";
import { askToRetry } from "./task_question";

/** Signs in to the social platform, if there is one. */
export class LoadtaskSNSLogin extends LoadtaskBase {
  override _TAG = "LoadtaskSNSLogin";
  override _gaTag = "sns_login";
  override _tips = ["i18n_12691"];

  override onStart() {
    super.onStart();
    this.print("登录社交账号");
    core.SDK.loginSNS(this.safeCall(this.onSuccess), this.safeCall(this.onError));
  }

  override onSuccess() {
    core.UserInfo.snsLogined = true;
    super.onSuccess();
  }

  override onFailed(error?: unknown) {
    super.onFailed(error);
    askToRetry(this.safeCall(this.onStart));
  }

  override onError(error?: unknown) {
    super.onError(error);
    GALog.uploadLogTimely(getErrorText(error), "err_wx_login");
  }
}
