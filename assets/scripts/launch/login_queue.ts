import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import "#scripts/client_core/screens/ui_events";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import "./login_waiting_window";
import { Timeout } from "./timeout";

const QUEUE_WINDOW = "login_waiting_window";

/** Makes a player wait until the game server has room. The connection stays open, but without a login. */
export class LoginQueue {
  private readonly timer = new Timeout();

  constructor(private readonly logIn: () => void) {
    Notifier.listen(UIEvents.VIEW_HIDE_FINISH, this.onWindowClosed, this);
  }

  enter(seconds: number) {
    core.UserInfo.loginWaiting = true;
    this.timer.start(seconds, () => this.tryAgain());
    ViewFactory.popWindow(QUEUE_WINDOW, seconds);
  }

  leave() {
    if (!core.UserInfo.loginWaiting) return;
    core.UserInfo.loginWaiting = false;
    this.timer.cancel();
    ViewFactory.closeWindow(QUEUE_WINDOW);
  }

  private tryAgain() {
    this.leave();
    this.logIn();
  }

  /** Tries again when the window is closed, because the player no longer sees that they are waiting. */
  private onWindowClosed({ className }: BaseWindow) {
    if (className === QUEUE_WINDOW && core.UserInfo.loginWaiting) this.tryAgain();
  }
}
