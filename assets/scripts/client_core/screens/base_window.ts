import { curtain } from "#engine/curtain";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { triggerLate } from "#scripts/client_core/modules/late_events";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { AnimLib } from "./anim_utils";
import { isFastDevice, poseOf, restorePose } from "./panel_motion";
import { TouchView } from "./touch_view";
import { AnimationType, AnimationTypeKeys, DisplayType, UIZorderType } from "./ui_enum";
import type { UIProps } from "./ui_props_comp";
import type { ViewProxy } from "./view_proxy";

/** Fainter backdrops are not worth drawing. */
const FAINTEST_MASK = 10;

/**
 * The base of every window. `windowNode`, its panel, moves when the window opens. Subclasses set the fields in their constructor and fill the hooks `onShow`,
 * `onShowStart`, `onShowFinish`, `onClose`, `onHideStart` and `onHideFinish`.
 */
export class BaseWindow extends TouchView {
  /** Destroyed when it closes; else it is hidden, and shown again by the next who opens it. */
  override autoRelease = true;
  /** A window over the whole screen that dims nothing. */
  hideBottom = false;
  /** May be open more than once. */
  duplicate = false;
  override zOrder = UIZorderType.Auto;
  /** Touches do not get past the window. */
  isScreenAdapt = true;
  animType: AnimationType | string = AnimationType.None;
  /** "unknow" closes as the window opened. */
  hideAnimType: AnimationType | string = "unknow";
  /** Seconds; an animation holds back touches no longer than that. */
  animBlockTime = 0.3;
  override displayType = DisplayType.Unknow;
  override onEnableRestoreObs = false;
  originPos: Point | undefined = undefined;

  /** Opacity of the backdrop, 0 to 255. */
  declare mask?: number;
  /** Seconds after which the window closes by itself. */
  declare hideTime?: number;
  /** The battle behind the window rests meanwhile. */
  declare coverFight?: boolean;

  /** From `close` until the window is shown again. */
  private closed = false;
  private waitsForFrame = false;
  private holdsTouches = false;
  /** How the panel looked before its first animation. */
  private panelPose: ReturnType<typeof poseOf> | undefined = undefined;

  constructor() {
    super();
    this._TAG = `[BaseWindow/${this.className}.${IDGenerate.getID("BaseWindow")}]`;
  }

  override initProxy(proxy: ViewProxy, resPath?: string) {
    super.initProxy(proxy, resPath);
    this.updateMaskComp();
  }

  override init(param?: unknown, uiProps?: UIProps) {
    super.init(param, uiProps);
    // Closed before it was ever shown, the window still answers its opener.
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
    // A finger beside the prefab's own area, on longer screens, belongs to the window as well.
    if (this.isScreenAdapt) this.node.touchShape = () => true;
  }

  override onDestroy() {
    super.onDestroy();
    this.showParam = undefined;
    this.hideParam = undefined;
    this._args = [];
  }

  override sendEnableEvent() {
    triggerLate("WINDOW_OPEN", { window: this, hide: this.displayType > DisplayType.FreeFloat });
  }

  override sendDisableEvent() {
    triggerLate("WINDOW_CLOSE", { window: this, hide: this.displayType > DisplayType.FreeFloat });
  }

  // Opening

  override start() {
    Log.d(this._TAG, "window start");
    super.start();
    // Its opener may have been faster, to show it anew or to close it.
    if (this.isShow || this.closed) return;
    if (!SystemInfo.uiWindowShowNextFrame) {
      this.showFirst();
      return;
    }
    this.waitsForFrame = true;
    // What it covers is out of sight already.
    if (this.displayType === DisplayType.FullCover && this.root?.parent) curtain.hold(this.root.parent);
    this.setInputBlock(true);
    // With its backdrop, or the hall would flicker.
    this.setVisible(false, true);
    this.scheduleOnce(this.showFirst);
  }

  private showFirst() {
    this.show(this._args[0], this._args[1] as UIProps | undefined);
  }

  private endWait() {
    if (!this.waitsForFrame) return;
    this.waitsForFrame = false;
    this.unschedule(this.showFirst);
    this.setInputBlock(false);
    this.setVisible(true, true);
  }

  /** Shows the window, also one that is open already, with a new parameter. */
  show(param?: unknown, uiProps?: UIProps) {
    Log.d(this._TAG, "show params: ", param);
    this.endWait();
    this.windowNode ??= this.node;
    if (this.closed && this.panelPose) restorePose(this.windowNode, this.panelPose);
    this.closed = false;
    this.showParam = param;
    if (uiProps) this.setUIProps(uiProps);
    if (this.root) this.root.active = true;
    this.updateZorder();
    this.unschedule(this._autoClose);
    // What only floats by must hold up nobody's finger.
    if (!this.isShow && this.displayType > DisplayType.FreeFloat)
      curtain.lower(this.root ?? this.node, this.displayType === DisplayType.FullCover);
    try {
      this.onShow(param);
    } catch (error) {
      // Half filled, it would hold back all touches, perhaps with nothing to close it by.
      reportException(this._TAG, "show failed:", error);
      this.close();
    }
    // A window may find that it has nothing to show.
    if (this.closed || this.isReleased) return;
    if (this.isShow) {
      this._onShowFinish(param);
      return;
    }
    this.isShow = true;
    this.showAnimation(() => this._onShowFinish(this.showParam));
  }

  /** Sets public fields that the window has, with values from its opener. */
  setUIProps(props: UIProps) {
    const fields = this as unknown as Record<string, unknown>;
    for (const [name, value] of Object.entries(props)) {
      const own = fields[name];
      if (own === undefined || own === null || typeof own === "function") continue;
      fields[name] = value;
      Log.d(this._TAG, "setUIProp", name, value);
    }
    if ("touchEnabled" in props) this.setTouchEnabled(this.touchEnabled);
  }

  showAnimation(done: () => void) {
    this.updateWinAnimShow();
    this.panelPose = poseOf(this.windowNode as Node);
    this.holdTouches();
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

  _autoClose() {
    this.close();
  }

  // Closing

  /** The first argument goes to the opener's callback. */
  close(...args: unknown[]) {
    if (!this.root?.isValid || this.isReleased || this.closed) return;
    Log.d(this._TAG, " window close");
    this.endWait();
    this.unschedule(this._autoClose);
    this.closed = true;
    this.hideParam = args[0];
    this.isShow = false;
    this.isFinish = false;
    try {
      this.onClose(...args);
      this.handleCloseCallback(args);
    } catch (error) {
      // Whoever closes several windows must get to the others.
      reportException(this._TAG, "close failed:", error);
    }
    // The opener may want it back at once, for its next message.
    if (this.closed) this.hideAnimation(() => this._onHideFinish(args[0]));
  }

  handleCloseCallback(args: unknown[]) {
    const { closeCallback, closeCallbackScope } = this.showParam ?? {};
    if (typeof closeCallback === "function") closeCallback.call(closeCallbackScope ?? this, args[0]);
  }

  hideAnimation(done: () => void) {
    this.holdTouches();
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

  // Hooks of the subclasses

  // biome-ignore-start lint/suspicious/noExplicitAny: each window has its own parameters
  onShow(_param?: any) {}
  onShowStart() {}
  onShowFinish(_param?: any) {}
  onClose(..._args: any[]) {}
  onHideStart() {}
  onHideFinish(_param?: any) {}
  // biome-ignore-end lint/suspicious/noExplicitAny: as above

  // Animation

  /** The key of the animation to play, in or out. */
  getAnimationKey(closing = false): string {
    // Growing is fun, shrinking only costs time.
    if (closing && this.animType === AnimationType.Scale) this.hideAnimType = AnimationType.None;
    const type = closing && this.hideAnimType !== "unknow" ? this.hideAnimType : this.animType;
    if (typeof type === "number") return AnimationTypeKeys[type] ?? AnimationTypeKeys[0];
    return type === "unknow" ? "none" : type;
  }

  /** Slow devices open their windows at once. */
  updateWinAnimShow() {
    if (this.animType === AnimationType.Scale && !isFastDevice()) this.animType = AnimationType.None;
  }

  private animate(reverse: boolean, done: () => void) {
    const callback = () => {
      this.releaseTouches();
      done();
    };
    const { originPos } = this;
    AnimLib.action(this.getAnimationKey(reverse), this.windowNode as Node, { reverse, originPos, callback });
  }

  // Input

  /** Holds back all touches, or only those for what lies below; for some seconds when told. */
  setInputBlock(block: boolean, top = true, seconds = 0) {
    // What takes no touches keeps them from nobody, not even while it comes and goes.
    if (this.touchEnabled === false) return;
    const set = (on: boolean) => (top ? this.root?.setTopBlock(on) : this.root?.setBottomBlock(on));
    set(block);
    // Not a timer of its own: some windows stop all of those as they begin.
    if (block && seconds > 0) scheduler.once({}, () => set(false), seconds);
  }

  private holdTouches() {
    if (!this.holdsTouches) this.setInputBlock(true);
    this.holdsTouches = true;
    this.scheduleOnce(this.releaseTouches, this.animBlockTime);
  }

  private releaseTouches() {
    this.unschedule(this.releaseTouches);
    if (this.holdsTouches) this.setInputBlock(false);
    this.holdsTouches = false;
  }

  updateMaskComp() {
    if (this.mask && this.mask > FAINTEST_MASK) this.root?.setMaskOpacity(this.mask);
  }

  updateZorder() {
    this.root?.setZorder(this.zOrder);
  }
}
