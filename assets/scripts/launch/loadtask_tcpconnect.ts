import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { LoadtaskBase } from "./loadtask_base";
import { LoginManager } from "./login_manager";

/** Connects to the game server. `LoginManager` then logs in, and informs the player if that fails. */
export class LoadtaskTCPConnect extends LoadtaskBase {
  override _TAG = "LoadtaskTCPConnect";
  override _gaTag = "tcp_connect";
  override _tips = ["i18n_12066"];

  override onStart() {
    super.onStart();
    this.print("连接游戏服");
    // Skip the connection if the player's return to the game has already restored it.
    if (LoginManager.isContentServer) {
      this.onSuccess();
      return;
    }
    Notifier.listen(FrameEvent.ON_GAME_LOGINED, this.onGameLoginSuccess, this);
    LoginManager.contentTCP();
  }

  onGameLoginSuccess() {
    this.onSuccess();
  }

  override onSuccess() {
    Notifier.ignoreScope(this);
    super.onSuccess();
  }
}
