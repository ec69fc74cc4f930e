import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { listenLate, triggerLate, type WindowNotice } from "#scripts/client_core/modules/late_events";
import type { BaseView } from "./base_view";
import { DisplayType } from "./ui_enum";

/** A window may let the battle go on in sight. */
const coversFight = (window: BaseView) => (window as { coverFight?: boolean }).coverFight !== false;

/** Knows what is open, and whether it covers the battle that runs in the hall. */
class ViewManagerClass {
  /** The open windows, the latest last. */
  windows: BaseView[] = [];
  /** The open pages of the hall. */
  private views: BaseView[] = [];
  private covered = false;

  constructor() {
    // By then the game has declared the events.
    Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, this.onBooted, this, true);
  }

  /** For testers: the battle counts as covered. */
  get testCoverFight() {
    return this.covered;
  }

  set testCoverFight(on: boolean) {
    this.covered = on;
    this.tellDisplayType();
  }

  existWindowAndView() {
    return this.windows.length + this.views.length > 0;
  }

  /** Coins fly out of the battle only where it can be seen. */
  canShowWarFlyCoin() {
    return this.maxDisplayType() <= DisplayType.FreeFloat;
  }

  private onBooted() {
    listenLate("WINDOW_OPEN", this.onWindowOpen, this);
    listenLate("WINDOW_CLOSE", this.onWindowClose, this);
    listenLate("VIEW_OPEN", this.onViewOpen, this);
    listenLate("VIEW_CLOSE", this.onViewClose, this);
  }

  private onWindowOpen({ window }: WindowNotice) {
    this.windows = [...this.windows.filter((other) => other !== window), window];
    this.tellDisplayType();
  }

  private onWindowClose({ window }: WindowNotice) {
    this.windows = this.windows.filter((other) => other !== window);
    this.tellDisplayType();
  }

  private onViewOpen(view: BaseView) {
    this.views = [...this.views.filter((other) => other !== view), view];
    this.tellDisplayType();
  }

  private onViewClose(view: BaseView) {
    this.views = this.views.filter((other) => other !== view);
    this.tellDisplayType();
  }

  /** How much of the battle is hidden. */
  private maxDisplayType(): DisplayType {
    if (this.covered) return DisplayType.FullCover;
    const above = [...this.windows.filter(coversFight), ...this.views];
    return Math.max(DisplayType.Unknow, ...above.map((screen) => screen.displayType));
  }

  private tellDisplayType() {
    triggerLate("MAX_DISPLAY_TYPE", this.maxDisplayType());
  }
}

export const ViewManager = new ViewManagerClass();
