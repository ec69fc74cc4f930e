import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "./base_view";
import { TouchMode } from "./ui_enum";
import { UIUtils } from "./ui_utils";

type TouchHook = (event: TouchEvent) => void;

/**
 * A view with a panel. It distinguishes touches on the panel from those outside, which may close the view.
 */
export abstract class TouchView extends BaseView {
  override touchEnabled = true;
  /** The panel. Everything else counts as outside, except buttons. */
  windowNode: Node | undefined = undefined;
  touchMode = TouchMode.Screen;
  /** False until the view has opened for the first time, and while it closes. */
  isFinish = false;
  _isTouchWindow = false;
  touchBegan: TouchHook | undefined = undefined;
  touchMoved: TouchHook | undefined = undefined;
  touchEnded: TouchHook | undefined = undefined;
  /**
   * Whether a touch outside the panel closes the view. With `TouchMode.None`, a touch on the panel does, too.
   */
  declare clickHide?: boolean;

  abstract close(...args: unknown[]): void;

  override onTouchBegan(event: TouchEvent) {
    const { touch, target } = event;
    const panel = this.windowNode;
    if (!this.root?.active || !panel) return false;
    const takesTouches = this.touchMode !== TouchMode.None;
    // Let the touch through to what is behind, unless it is on one of the view's own buttons.
    if (!takesTouches && target === this.node) event.pass();
    this.touchBeganPos = { x: touch.x, y: touch.y };
    // Count a button outside the panel as part of it, so that it doesn't close the view.
    this._isTouchWindow =
      UIUtils.nodeContainsPos(panel, panel.toLocal(touch.x, touch.y)) ||
      target.getComponent(Button) !== undefined;
    if (this.clickHide && !(takesTouches && this._isTouchWindow)) return takesTouches;
    Log.d(this._TAG, takesTouches ? "onTouchBegan swallow ..." : "onTouchBegan no swallow ...");
    if (takesTouches) this.touchBegan?.(event);
    return takesTouches;
  }

  override onTouchMoved(event: TouchEvent) {
    if (!this.node.active) return false;
    this.touchMoved?.(event);
    return true;
  }

  override onTouchEnded(event: TouchEvent) {
    this.touchEnded?.(event);
    // Don't close the view after scrolling: the scrolled list has claimed the touch.
    if (!this.clickHide || !this.isFinish || event.touch.owner) return;
    if (this.touchMode === TouchMode.None || !this._isTouchWindow) this.close();
  }
}
