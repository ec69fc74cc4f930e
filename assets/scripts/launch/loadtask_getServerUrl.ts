import { core } from "#scripts/client_core/modules/core_module";
import { HTTP } from "#scripts/client_core/network/http";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Launcher } from "./launcher";
import { LoadtaskBase } from "./loadtask_base";
import { askToRetry } from "./task_question";

/** Response with the address of the game server. `ret` is 0 on success. */
interface ServerInfo {
  ret: number;
  game_id?: number;
  tcpsrv?: { ip: string; port: number; wsport?: number };
}

/** Requests the address of the player's game server. */
export class LoadtaskGetServerURL extends LoadtaskBase {
  override _TAG = "LoadtaskGetServerURL";
  override _gaTag = "get_server_url";
  override _tips = ["i18n_12702"];

  override onStart() {
    super.onStart();
    const { loginUrl, loadBalanceServerUrl, loadBalanceServerUrls = [] } = SystemInfo;
    if (loginUrl !== loadBalanceServerUrl && !loadBalanceServerUrls.includes(loginUrl)) {
      // Skip the request, because the account login has already provided the address.
      this.onSuccess();
      return;
    }
    this.print("获取游戏服地址");
    const { userId, authorCode } = core.UserInfo;
    HTTP.get(
      `${loginUrl}api/gloop/lobby/v1/get_server_info`,
      { onSuccess: this.safeCall(this.onResponse), onFail: this.safeCall(this.onFailed) },
      { user_id: userId, author_code: authorCode },
    );
  }

  override onSuccess() {
    Launcher.serverSplited = true;
    super.onSuccess();
  }

  override onFailed(error?: unknown) {
    if (this._retryTimes > 0) {
      this._retryTimes--;
      this.onStart();
    } else {
      askToRetry(this.safeCall(this.onStart));
    }
    super.onFailed(error);
  }

  private onResponse(response: ServerInfo) {
    // A response without an address counts as a failure.
    if (response?.ret !== 0 || !response.tcpsrv) {
      this.onFailed(`ret ${response?.ret}`);
      return;
    }
    SystemInfo.serverId = response.game_id ?? 0;
    core.SDK.initWebSocketUrl(response);
    this.onSuccess();
  }
}
