import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import {
  listenToLateEvent,
  triggerLateEvent,
  type WindowNotice,
} from "#scripts/client_core/modules/late_bound_events";
import type { BaseView } from "./base_view";
import { DisplayType } from "./ui_enum";

/** Whether a window covers the battle. Some leave it visible. */
const coversFight = (window: BaseView) => (window as { coverFight?: boolean }).coverFight !== false;

/** Keeps track of the open screens, and whether they cover the battle in the hall. */
class ViewManagerClass {
  /** Open windows, most recently opened last. */
  windows: BaseView[] = [];
  /** Open pages of the hall. */
  private views: BaseView[] = [];
  private isTestCovered = false;

  constructor() {
    // Wait for the end of the boot, when the game has declared the events that `onBooted` listens to.
    Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, this.onBooted, this, true);
  }

  /** For testers: whether the battle counts as covered, even if nothing is above it. */
  get testCoverFight() {
    return this.isTestCovered;
  }

  set testCoverFight(on: boolean) {
    this.isTestCovered = on;
    this.reportDisplayType();
  }

  existWindowAndView() {
    return this.windows.length + this.views.length > 0;
  }

  /**
   * Whether coins may fly out of the battle. False while something hides or dims it, except for windows with
   * `coverFight` false.
   */
  canShowWarFlyCoin() {
    return this.getMaxDisplayType() <= DisplayType.FreeFloat;
  }

  private onBooted() {
    listenToLateEvent("WINDOW_OPEN", this.onWindowOpen, this);
    listenToLateEvent("WINDOW_CLOSE", this.onWindowClose, this);
    listenToLateEvent("VIEW_OPEN", this.onViewOpen, this);
    listenToLateEvent("VIEW_CLOSE", this.onViewClose, this);
  }

  private onWindowOpen({ window }: WindowNotice) {
    this.windows = [...this.windows.filter((other) => other !== window), window];
    this.reportDisplayType();
  }

  private onWindowClose({ window }: WindowNotice) {
    this.windows = this.windows.filter((other) => other !== window);
    this.reportDisplayType();
  }

  private onViewOpen(view: BaseView) {
    this.views = [...this.views.filter((other) => other !== view), view];
    this.reportDisplayType();
  }

  private onViewClose(view: BaseView) {
    this.views = this.views.filter((other) => other !== view);
    this.reportDisplayType();
  }

  /** Returns how much of the battle is covered. */
  private getMaxDisplayType(): DisplayType {
    if (this.isTestCovered) return DisplayType.FullCover;
    const above = [...this.windows.filter(coversFight), ...this.views];
    return Math.max(DisplayType.Unknow, ...above.map((screen) => screen.displayType));
  }

  private reportDisplayType() {
    triggerLateEvent("MAX_DISPLAY_TYPE", this.getMaxDisplayType());
  }
}

export const ViewManager = new ViewManagerClass();
