import { scheduler } from "#engine/scheduler";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { ModalOptions } from "#scripts/client_core/screens/ui_messages";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import "#scripts/client_core/screens/ui_events";
import { GF } from "#scripts/global/definitions/global_functions";
import { retryFailedWindows } from "#scripts/global/windows/retry_failed_windows";

/** Message box that `GF.showModal` opens. */
export const MESSAGE_BOX = "msg_box_window";

export interface Answer {
  confirm?: boolean;
  cancel?: boolean;
}

/** Help window that a question may open. */
const HELP_WINDOW = "set_up_service_window";

/**
 * A question that the game can't continue without. It is asked again if its window disappears: because the
 * hall opens, because all windows are closed, or because the connection was lost before the window had
 * loaded. Windows that open later don't cover it.
 */
export class PersistentDialog {
  private show: (() => void) | undefined = undefined;

  constructor() {
    for (const event of [UIEvents.VIEW_SCENE_CHANGE, UIEvents.VIEW_HIDE_FINISH]) {
      Notifier.listen(event, () => this.show && scheduler.once(this, this.reopen), this);
    }
    retryFailedWindows(this, [MESSAGE_BOX], this.reopen);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, this.moveToTop, this);
  }

  get isOpen() {
    return this.show !== undefined;
  }

  /**
   * Asks a question, and replaces the previous one if that is still open. If `options` has its own buttons,
   * they have to call `withdraw`.
   */
  open(options: ModalOptions, onAnswer: (response: Answer) => void = () => {}) {
    this.withdraw();
    const show = () =>
      GF.showModal({
        ...options,
        success: (response: Answer = {}) => {
          // Ignore the answer if the question was withdrawn or replaced in the meantime.
          if (this.show !== show) return;
          this.show = undefined;
          onAnswer(response);
        },
      });
    this.show = show;
    show();
  }

  withdraw() {
    if (!this.show) return;
    this.show = undefined;
    ViewFactory.closeWindow(MESSAGE_BOX);
  }

  /** Moves the question above everything except the help that the player has opened. */
  private moveToTop() {
    if (this.show)
      for (const name of [MESSAGE_BOX, HELP_WINDOW]) ViewFactory.findWindow(name)[0]?.setTopZorder();
  }

  private reopen() {
    if (this.show && ViewFactory.findWindow(MESSAGE_BOX).length === 0) this.show();
  }
}
