import { screenReveal } from "#engine/screen_reveal";
import type { TouchEvent } from "#engine/touch";
import { triggerLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "./base_view";
import { DisplayType } from "./ui_enum";

/**
 * A full-screen page. By default, it closes when another page opens over it, and is kept for the next time.
 */
export default class GameView extends BaseView {
  override autoRelease = false;
  duplicate = false;
  clickHide = false;
  /** Whether the page closes when another page opens that hides others. */
  hideByOther = true;
  /** Whether the other pages close when this one opens, unless their `hideByOther` is false. */
  hideOther = true;
  override displayType = DisplayType.FullCover;

  constructor() {
    super();
    this._TAG = `[GameView/${this.className}]`;
  }

  override start() {
    super.start();
    this.show(...this._args);
  }

  show(param?: unknown, _uiProps?: unknown) {
    Log.d(this._TAG, "show: ", this.node.name);
    if (!this.root?.isValid) return;
    this.root.active = true;
    this.showParam = param;
    this.isShow = true;
    // Treat a page with a backdrop, such as the dungeons' page, like a full cover, because it replaces the
    // previous page, too.
    screenReveal.hideUntilLoaded(this.root, this.displayType > DisplayType.FreeFloat);
    if (this.hideOther) this.getViewFactory()?.hideOthers(this.className);
    this.onShow(param);
  }

  // biome-ignore lint/suspicious/noExplicitAny: each page has its own parameter
  onShow(_param?: any) {}

  override onTouchBegan(_event: TouchEvent) {
    return this.root?.active ?? false;
  }

  override onTouchMoved(_event: TouchEvent): unknown {
    return this.node.active ? undefined : false;
  }

  close(...args: unknown[]) {
    Log.d(this._TAG, "viewclose--", this.node.name);
    const { root } = this;
    if (!root?.isValid || this.isReleased || !this.isShow) return;
    this.isShow = false;
    this.onClose(...args);
    this.updateAutoReleaseState();
    if (!this.autoRelease) {
      root.active = false;
      return;
    }
    Log.d(this._TAG, " root destroy!");
    root.destroy();
    this.root = undefined;
    this.isReleased = true;
  }

  // biome-ignore lint/suspicious/noExplicitAny: whoever closes the page says why
  onClose(..._args: any[]) {}

  override sendEnableEvent() {
    triggerLateEvent("VIEW_OPEN", this);
  }

  override sendDisableEvent() {
    triggerLateEvent("VIEW_CLOSE", this);
  }
}
