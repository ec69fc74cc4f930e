import { scheduler } from "#engine/scheduler";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { I18N } from "#scripts/client_core/texts/i18n";
import { openWindow } from "#scripts/global/windows/open_window";

const WINDOW = "stop_server_window";
/** Seconds between two looks for room for the next notice. */
const PAUSE = 0.25;

/** A notice of the operators. */
export interface StopServerNotice {
  /** A text key. */
  title: string;
  /** Rich text. */
  content: string;
  /** Runs when the player closes the notice. */
  callback?: () => void;
}

/** The operators may leave the text out. */
export const maintenanceWith = (content: string | undefined, callback: () => void): StopServerNotice => ({
  title: "i18n_11186",
  content: content || "i18n_31030007",
  callback,
});

const isSame = (one: StopServerNotice, other: StopServerNotice) =>
  one.title === other.title && one.content === other.content && one.callback === other.callback;

/**
 * Shows the notices of `stop_server_window` one after the other. Maintenance, the day's notice and that of the
 * operators can all come with one configuration, and the launch waits for some of them: none may take another's
 * place. A notice waits until the player has closed it, also over a change of scenes.
 */
class StopServerNotices {
  private waiting: StopServerNotice[] = [];
  /** Somebody closed all windows for one that is more urgent. */
  private givesWay = false;

  /** Each new configuration brings its notices again; one that still waits for the player stays one. */
  open(notice: StopServerNotice) {
    if (this.waiting.some((other) => isSame(other, notice))) return;
    this.waiting.push(notice);
    this.showNext();
    scheduler.schedule(this, this.showNext, { interval: PAUSE });
  }

  /** Takes back a notice that has lost its reason. */
  withdraw(notice: StopServerNotice) {
    const [shown] = this.waiting;
    this.waiting = this.waiting.filter((other) => !isSame(other, notice));
    if (!shown || this.waiting[0] === shown) return;
    const { givesWay } = this;
    ViewFactory.closeWindow(WINDOW);
    // It has gone by itself: the next notice has nobody to make room for.
    this.givesWay = givesWay && this.waiting.length > 0;
  }

  /** For the window: the notice in it was closed, by the player or with all others. */
  onClosed(notice: StopServerNotice, byPlayer: boolean) {
    if (byPlayer) this.waiting = this.waiting.filter((other) => other !== notice);
    this.givesWay = !byPlayer;
  }

  private showNext() {
    if (this.waiting.length === 0) {
      scheduler.unschedule(this, this.showNext);
      return;
    }
    if (!I18N.checkLanLoaded(I18N.lang)) return;
    const windows = ViewFactory.checkViewRoot()?.children ?? [];
    if (windows.some(({ name, active }) => name === WINDOW || (this.givesWay && active))) return;
    this.givesWay = false;
    openWindow(WINDOW, this.waiting[0]);
  }
}

export const stopServerNotices = new StopServerNotices();
