import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { screenReveal } from "#engine/screen_reveal";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { triggerLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { AnimLib } from "./anim_utils";
import { BaseView } from "./base_view";
import { getPose, isFastDevice, restorePose } from "./panel_motion";
import { AnimationType, AnimationTypeKeys, DisplayType, TouchMode, UIZorderType } from "./ui_enum";
import type { UIProps } from "./ui_props_comp";
import { UIUtils } from "./ui_utils";
import type { ViewProxy } from "./view_proxy";

type TouchHook = (event: TouchEvent) => void;

/** Backdrops up to this opacity aren't drawn. */
const MIN_MASK_OPACITY = 10;

/**
 * Base of all windows. `windowNode`, the window's panel, is animated when the window opens and closes.
 * Touches outside the panel may close the window. Subclasses set the fields and override the hooks `onShow`,
 * `onShowStart`, `onShowFinish`, `onClose`, `onHideStart` and `onHideFinish`.
 */
export class BaseWindow extends BaseView {
  /** The panel. A touch anywhere else counts as outside, except on buttons. */
  windowNode: Node | undefined = undefined;
  /** Whether the window is destroyed when it closes. Otherwise it is hidden and reused the next time. */
  override autoRelease = true;
  /** Whether the window covers the whole screen without a backdrop. */
  hideBottom = false;
  /** Whether several instances may be open. */
  duplicate = false;
  override zOrder = UIZorderType.Auto;
  override displayType = DisplayType.Unknow;
  override onEnableRestoreObs = false;
  animType: AnimationType | string = AnimationType.None;
  /** "unknow" plays the opening animation in reverse. */
  hideAnimType: AnimationType | string = "unknow";
  /** Maximum number of seconds for which an animation blocks touches. */
  animBlockTime = 0.3;
  originPos: Point | undefined = undefined;
  override touchEnabled = true;
  touchMode = TouchMode.Screen;
  /** Whether the window blocks touches on everything below it. */
  isScreenAdapt = true;
  touchBegan: TouchHook | undefined = undefined;
  touchMoved: TouchHook | undefined = undefined;
  touchEnded: TouchHook | undefined = undefined;
  /** Whether the latest touch began on the panel or on a button. */
  _isTouchWindow = false;

  // These fields are only declared, because a value here would hide a default set by `RegisterUIProps`.

  /**
   * Whether a touch outside the panel closes the window. With `TouchMode.None`, a touch on the panel does,
   * too.
   */
  declare clickHide?: boolean;
  /** Opacity of the backdrop, 0 to 255. */
  declare mask?: number;
  /** Seconds after which the window closes by itself. */
  declare hideTime?: number;
  /** Whether the window counts as covering the battle, which isn't drawn while it is covered completely. */
  declare coverFight?: boolean;

  /** False until the window has opened for the first time, and while it closes. */
  isFinish = false;
  /** True from `close` until the window is shown again. */
  private isClosed = false;
  private waitsForFrame = false;
  private isBlockingTouches = false;
  /** State of the panel before its animation. */
  private panelPose: ReturnType<typeof getPose> | undefined = undefined;

  constructor() {
    super();
    this._TAG = `[BaseWindow/${this.className}.${IDGenerate.getID("BaseWindow")}]`;
  }

  override initProxy(proxy: ViewProxy, resPath?: string) {
    super.initProxy(proxy, resPath);
    this.updateMaskComp();
  }

  updateMaskComp() {
    if (this.mask && this.mask > MIN_MASK_OPACITY) this.root?.setMaskOpacity(this.mask);
  }

  override init(param?: unknown, uiProps?: UIProps) {
    super.init(param, uiProps);
    // Set the parameter now, because a window that is closed before it is shown still has to call its opener
    // back.
    this.showParam = param;
    if (this.touchEnabled === false) this.isScreenAdapt = false;
  }

  override onLoad() {
    super.onLoad();
    this.initUIOpacity();
    this.windowNode ??= this.node;
    this.originPos = this.windowNode.position;
    if (this.displayType === DisplayType.Unknow)
      this.displayType = (this.mask ?? 0) <= 0 ? DisplayType.FreeFloat : DisplayType.MaskOpacity;
    if (this.displayType === DisplayType.FullCover) this.hideBottom = !this.mask;
    // Accept touches everywhere, even outside the prefab's own area on taller screens.
    if (this.isScreenAdapt) this.node.touchShape = () => true;
  }

  override onDestroy() {
    super.onDestroy();
    this.showParam = undefined;
    this.hideParam = undefined;
    this._args = [];
  }

  override sendEnableEvent() {
    triggerLateEvent("WINDOW_OPEN", { window: this, hide: this.displayType > DisplayType.FreeFloat });
  }

  override sendDisableEvent() {
    triggerLateEvent("WINDOW_CLOSE", { window: this, hide: this.displayType > DisplayType.FreeFloat });
  }

  // Opening

  override start() {
    Log.d(this._TAG, "window start");
    super.start();
    // Do nothing if the opener has already shown or closed the window.
    if (this.isShow || this.isClosed) return;
    if (!SystemInfo.uiWindowShowNextFrame) {
      this.showWithInitialArguments();
      return;
    }
    this.waitsForFrame = true;
    // The screen below is already hidden, so freeze the display until the window opens.
    if (this.displayType === DisplayType.FullCover && this.root?.parent)
      screenReveal.holdUntilNextScreen(this.root.parent);
    this.setInputBlock(true);
    // Hide the backdrop as well, otherwise the hall would flicker.
    this.setVisible(false, true);
    this.scheduleOnce(this.showWithInitialArguments);
  }

  private showWithInitialArguments() {
    this.show(this._args[0], this._args[1] as UIProps | undefined);
  }

  private endWait() {
    if (!this.waitsForFrame) return;
    this.waitsForFrame = false;
    this.unschedule(this.showWithInitialArguments);
    this.setInputBlock(false);
    this.setVisible(true, true);
  }

  /** Shows the window with a new parameter, even if it is already open. */
  show(param?: unknown, uiProps?: UIProps) {
    Log.d(this._TAG, "show params: ", param);
    this.endWait();
    this.windowNode ??= this.node;
    if (this.isClosed && this.panelPose) restorePose(this.windowNode, this.panelPose);
    this.isClosed = false;
    this.showParam = param;
    if (uiProps) this.setUIProps(uiProps);
    if (this.root) this.root.active = true;
    this.updateZorder();
    this.unschedule(this._autoClose);
    // Floating windows don't wait for their images, because touches are ignored in the meantime.
    if (!this.isShow && this.displayType > DisplayType.FreeFloat)
      screenReveal.hideUntilLoaded(this.root ?? this.node, this.displayType === DisplayType.FullCover);
    try {
      this.onShow(param);
    } catch (error) {
      // Close the window: half-filled, it would block all touches, perhaps without a close button.
      reportException(this._TAG, "show failed:", error);
      this.close();
    }
    // `onShow` may have closed the window because there is nothing to show.
    if (this.isClosed || this.isReleased) return;
    if (this.isShow) {
      this._onShowFinish(param);
      return;
    }
    this.isShow = true;
    this.showAnimation(() => this._onShowFinish(this.showParam));
  }

  /**
   * Sets fields of the window to values from its opener. Ignores methods, and fields that have no value yet.
   */
  setUIProps(props: UIProps) {
    const fields = this as unknown as Record<string, unknown>;
    for (const [name, value] of Object.entries(props)) {
      const ownValue = fields[name];
      if (ownValue === undefined || ownValue === null || typeof ownValue === "function") continue;
      fields[name] = value;
      Log.d(this._TAG, "setUIProp", name, value);
    }
    if ("touchEnabled" in props) this.setTouchEnabled(this.touchEnabled);
  }

  updateZorder() {
    this.root?.setZorder(this.zOrder);
  }

  showAnimation(done: () => void) {
    this.updateWinAnimShow();
    this.panelPose = getPose(this.windowNode as Node);
    this.blockTouches();
    this.onShowStart();
    this.animate(false, done);
  }

  _onShowFinish(param: unknown) {
    this.isFinish = true;
    this.continueObsAction();
    this.onShowFinish(param);
    if (!this.isShow) return;
    if (this.hideTime && this.hideTime > 0) this.scheduleOnce(this._autoClose, this.hideTime);
    Notifier.trigger(UIEvents.VIEW_SHOW_FINISH, this);
  }

  // Closing

  /** Closes the window. The first argument is passed to the opener's callback. */
  close(...args: unknown[]) {
    if (!this.root?.isValid || this.isReleased || this.isClosed) return;
    Log.d(this._TAG, " window close");
    this.endWait();
    this.unschedule(this._autoClose);
    this.isClosed = true;
    this.hideParam = args[0];
    this.isShow = false;
    this.isFinish = false;
    try {
      this.onClose(...args);
      this.handleCloseCallback(args);
    } catch (error) {
      // Don't throw, because the caller may be closing several windows.
      reportException(this._TAG, "close failed:", error);
    }
    // The callback may have reopened the window, for example to show the next message.
    if (this.isClosed) this.hideAnimation(() => this._onHideFinish(args[0]));
  }

  handleCloseCallback(args: unknown[]) {
    const { closeCallback, closeCallbackScope } = this.showParam ?? {};
    if (typeof closeCallback === "function") closeCallback.call(closeCallbackScope ?? this, args[0]);
  }

  hideAnimation(done: () => void) {
    this.blockTouches();
    this.onHideStart();
    this.animate(true, done);
  }

  _onHideFinish(param: unknown) {
    this.isFinish = true;
    this.pauseObsAction();
    this.onHideFinish(param);
    this.doHideClean();
    Notifier.trigger(UIEvents.VIEW_HIDE_FINISH, this);
  }

  /** Closes the window after `hideTime`. */
  _autoClose() {
    this.close();
  }

  // Hooks for subclasses

  // biome-ignore-start lint/suspicious/noExplicitAny: each window has its own parameters
  onShow(_param?: any) {}
  onShowStart() {}
  onShowFinish(_param?: any) {}
  onClose(..._args: any[]) {}
  onHideStart() {}
  onHideFinish(_param?: any) {}
  // biome-ignore-end lint/suspicious/noExplicitAny: each window has its own parameters

  // Animation

  /** Returns the key of the opening or closing animation. */
  getAnimationKey(isClosing = false): string {
    // To save time, a window that opens with the scale animation closes without one.
    if (isClosing && this.animType === AnimationType.Scale) this.hideAnimType = AnimationType.None;
    const type = isClosing && this.hideAnimType !== "unknow" ? this.hideAnimType : this.animType;
    if (typeof type === "number") return AnimationTypeKeys[type] ?? AnimationTypeKeys[0];
    return type === "unknow" ? "none" : type;
  }

  /** Turns the scale animation off on slow devices. */
  updateWinAnimShow() {
    if (this.animType === AnimationType.Scale && !isFastDevice()) this.animType = AnimationType.None;
  }

  private animate(reverse: boolean, done: () => void) {
    const callback = () => {
      this.unblockTouches();
      done();
    };
    const { originPos } = this;
    AnimLib.action(this.getAnimationKey(reverse), this.windowNode as Node, { reverse, originPos, callback });
  }

  // Touches

  override onTouchBegan(event: TouchEvent) {
    const { touch, target } = event;
    const panel = this.windowNode;
    if (!this.root?.active || !panel) return false;
    const takesTouches = this.touchMode !== TouchMode.None;
    // Let the touch through to what is behind, unless it is on one of the window's own buttons.
    if (!takesTouches && target === this.node) event.pass();
    this.touchBeganPos = { x: touch.x, y: touch.y };
    // Count a button outside the panel as part of it, so that it doesn't close the window.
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
    // Don't close the window after scrolling: the scrolled list has claimed the touch.
    if (!this.clickHide || !this.isFinish || event.touch.owner) return;
    if (this.touchMode === TouchMode.None || !this._isTouchWindow) this.close();
  }

  /**
   * Blocks all touches or, without `top`, only those below the window. With `seconds`, the block ends by
   * itself.
   */
  setInputBlock(block: boolean, top = true, seconds = 0) {
    // A window that takes no touches never blocks them, not even during an animation. It still ends blocks
    // from the time when it took touches.
    if (block && this.touchEnabled === false) return;
    const set = (on: boolean) => (top ? this.root?.setTopBlock(on) : this.root?.setBottomBlock(on));
    set(block);
    // Don't use a timer of the window, because some windows stop all of theirs when they open.
    if (block && seconds > 0) scheduler.once({}, () => set(false), seconds);
  }

  private blockTouches() {
    if (!this.isBlockingTouches) this.setInputBlock(true);
    this.isBlockingTouches = true;
    this.scheduleOnce(this.unblockTouches, this.animBlockTime);
  }

  private unblockTouches() {
    this.unschedule(this.unblockTouches);
    if (this.isBlockingTouches) this.setInputBlock(false);
    this.isBlockingTouches = false;
  }
}
