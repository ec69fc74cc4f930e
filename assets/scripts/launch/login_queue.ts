import type { BaseWindow } from "#scripts/client_core/base_window";
import { core } from "#scripts/client_core/core_module";
import { UIEvents } from "#scripts/client_core/event";
import { Notifier } from "#scripts/client_core/notifier";
import "#scripts/client_core/ui_events";
import { ViewFactory } from "#scripts/client_core/view_factory";
import "./login_waiting_window";
import { Timeout } from "./timeout";

const WINDOW = "login_waiting_window";

/** The wait of a player for whom the game server has no room yet. Meanwhile the connection stays, without a login. */
export class LoginQueue {
  private readonly timer = new Timeout();

  constructor(private readonly logIn: () => void) {
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, this.onWindowClosed, this);
  }

  enter(seconds: number) {
    core.UserInfo.loginWaiting = true;
    this.timer.start(seconds, () => this.tryAgain());
    ViewFactory.popWindow(WINDOW, seconds);
  }

  leave() {
    if (!core.UserInfo.loginWaiting) return;
    core.UserInfo.loginWaiting = false;
    this.timer.cancel();
    ViewFactory.closeWindow(WINDOW);
  }

  private tryAgain() {
    this.leave();
    this.logIn();
  }

  /** Without its window nobody sees that there is a wait, so it ends. */
  private onWindowClosed({ className }: BaseWindow) {
    if (className === WINDOW && core.UserInfo.loginWaiting) this.tryAgain();
  }
}
