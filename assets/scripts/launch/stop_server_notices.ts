import { scheduler } from "#engine/scheduler";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { I18N } from "#scripts/client_core/texts/i18n";
import { openWindow } from "#scripts/global/windows/open_window";

const NOTICE_WINDOW = "stop_server_window";
/** Seconds between two checks whether the next notice can open. */
const POLL_SECONDS = 0.25;

/** A notice from the operators. */
export interface StopServerNotice {
  /** Text key of the title. */
  title: string;
  /** Rich text. */
  content: string;
  /** Called when the player closes the notice. */
  callback?: () => void;
}

/** Returns a maintenance notice. Without a text from the operators, it has a default text. */
export const createMaintenanceNotice = (
  content: string | undefined,
  callback: () => void,
): StopServerNotice => ({
  title: "i18n_11186",
  content: content || "i18n_31030007",
  callback,
});

const isSame = (a: StopServerNotice, b: StopServerNotice) =>
  a.title === b.title && a.content === b.content && a.callback === b.callback;

/**
 * Shows the notices in `stop_server_window` one after another. Maintenance, the daily notice and the
 * operators' notice may arrive with the same configuration, and the launch waits for some of them, so none
 * may replace another. A notice stays until the player has closed it, even if the scene changes.
 */
class StopServerNotices {
  private notices: StopServerNotice[] = [];
  /** Whether all windows were closed for a more urgent one. If so, wait until no window is open. */
  private waitsForOtherWindow = false;

  /**
   * Adds a notice. Each configuration contains its notices again, so one that is still waiting is ignored.
   */
  open(notice: StopServerNotice) {
    if (this.notices.some((other) => isSame(other, notice))) return;
    this.notices.push(notice);
    this.showNextNotice();
    scheduler.schedule(this, this.showNextNotice, { interval: POLL_SECONDS });
  }

  /** Removes a notice that no longer applies. */
  withdraw(notice: StopServerNotice) {
    const [shown] = this.notices;
    this.notices = this.notices.filter((other) => !isSame(other, notice));
    if (!shown || this.notices[0] === shown) return;
    const { waitsForOtherWindow } = this;
    ViewFactory.closeWindow(NOTICE_WINDOW);
    // The window was closed here and not for a more urgent one, so restore the previous value.
    this.waitsForOtherWindow = waitsForOtherWindow && this.notices.length > 0;
  }

  /**
   * Removes a notice that the player has closed. If all windows were closed together, the notice is kept.
   * Called by its window.
   */
  onClosed(notice: StopServerNotice, isClosedByPlayer: boolean) {
    if (isClosedByPlayer) this.notices = this.notices.filter((other) => other !== notice);
    this.waitsForOtherWindow = !isClosedByPlayer;
  }

  private showNextNotice() {
    if (this.notices.length === 0) {
      scheduler.unschedule(this, this.showNextNotice);
      return;
    }
    if (!I18N.checkLanLoaded(I18N.lang)) return;
    const windows = ViewFactory.checkViewRoot()?.children ?? [];
    if (windows.some(({ name, active }) => name === NOTICE_WINDOW || (this.waitsForOtherWindow && active)))
      return;
    this.waitsForOtherWindow = false;
    openWindow(NOTICE_WINDOW, this.notices[0]);
  }
}

export const stopServerNotices = new StopServerNotices();
