import { scheduler } from "#engine/scheduler";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { ModalOptions } from "#scripts/client_core/screens/ui_messages";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import "#scripts/client_core/screens/ui_events";
import { GF } from "#scripts/global/facts/global_functions";
import { reopen } from "#scripts/global/windows/reopen";

/** The message box of the platform. */
export const MESSAGE_BOX = "msg_box_window";

export interface Answer {
  confirm?: boolean;
  cancel?: boolean;
}

/** A question may lead to it. */
const HELP = "set_up_service_window";

/**
 * A question that the game cannot go on without. It is asked again when something takes its window away: the hall
 * that opens, whoever closes all windows, or a connection that is gone before the window has come. What was on its way
 * when the question came must not hide it.
 */
export class StandingQuestion {
  private show: (() => void) | undefined = undefined;

  constructor() {
    for (const event of [UIEvents.VIEW_SCENE_CHANGE, UIEvents.VIEW_HIDE_FINISH]) {
      Notifier.listen(event, () => this.show && scheduler.once(this, this.askAgain), this);
    }
    reopen(this, [MESSAGE_BOX], this.askAgain);
    Notifier.listen(UIEvents.VIEW_SHOW_FINISH, this.rise, this);
  }

  get isOpen() {
    return this.show !== undefined;
  }

  /** Takes the place of the question before, if that is still open. Buttons of its own have to withdraw it. */
  ask(options: ModalOptions, answered: (answer: Answer) => void = () => {}) {
    this.withdraw();
    const show = () =>
      GF.showModal({
        ...options,
        success: (answer: Answer = {}) => {
          // Withdrawn meanwhile, or another question took its place.
          if (this.show !== show) return;
          this.show = undefined;
          answered(answer);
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

  /** Above everything but the help that the player has asked for. */
  private rise() {
    if (this.show) for (const name of [MESSAGE_BOX, HELP]) ViewFactory.findWindow(name)[0]?.setTopZorder();
  }

  private askAgain() {
    if (this.show && ViewFactory.findWindow(MESSAGE_BOX).length === 0) this.show();
  }
}
