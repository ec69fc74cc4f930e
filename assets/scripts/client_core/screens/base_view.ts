import type { Point } from "#engine/geometry";
import { NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Opacity } from "#engine/widgets/opacity";
import { core } from "#scripts/client_core/modules/core_module";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { BaseComponent } from "./base_component";
import { UIModules } from "./ui";
import type { ViewProxy } from "./view_proxy";

/** Parameters that every screen supports. All others belong to the screen itself. */
export interface ShowParam {
  closeCallback?: (result?: unknown) => void;
  closeCallbackScope?: object;
  [key: string]: unknown;
}

type TouchHandler = (event: TouchEvent) => unknown;

/** Base of windows, full-screen pages, and pages inside a tab container. */
export class BaseView extends BaseComponent {
  /** The factory's node that contains the view. Undefined if no factory has opened the view. */
  root: ViewProxy | undefined = undefined;
  isShow = false;
  /** Arguments from the factory: the show parameter and the UI props. */
  _args: unknown[] = [];
  // biome-ignore lint/suspicious/noExplicitAny: each screen has its own parameter
  showParam: any;
  // biome-ignore lint/suspicious/noExplicitAny: each screen has its own parameter
  hideParam: any;
  uiOpacity: Opacity | undefined = undefined;
  touchBeganPos: Point | undefined = undefined;
  /** Whether the view is destroyed when it closes. */
  declare autoRelease?: boolean;
  /** Whether touch handlers are registered when the view starts. */
  declare touchEnabled?: boolean;
  private touchBindings: [event: string, handler: TouchHandler][] | undefined = undefined;

  constructor() {
    super();
    this._TAG = `[BaseView/${this.className}.${IDGenerate.getID("BaseView")}]`;
    this.init();
  }

  /** Sets the node that contains the view, and the path of its prefab. The factory calls this first. */
  initProxy(proxy: ViewProxy, resPath?: string) {
    if (this.root) {
      Log.e(this._TAG, "initProxy 重复调用");
      return;
    }
    this.root = proxy;
    this.resPath ||= resPath;
  }

  initUIOpacity() {
    if (!this.uiOpacity?.isValid)
      this.uiOpacity = this.node.getComponent<Opacity>("Opacity") ?? this.node.addComponent("Opacity");
    return this.uiOpacity;
  }

  setVisible(visible: boolean, onProxy = false) {
    const target = onProxy ? this.root : this.uiOpacity;
    if (target) target.opacity = visible ? 255 : 0;
  }

  getViewFactory() {
    return this.root?.viewFactory;
  }

  /**
   * Stores the factory's arguments. The factory calls this before the view loads, but after its nodes have
   * been bound.
   */
  init(...args: unknown[]) {
    this._args = args;
  }

  override start() {
    this.setTouchEnabled(this.touchEnabled);
  }

  setTouchEnabled(on = false) {
    if (!this.touchBindings && !on) return;
    this.touchBindings ??= [
      [NodeEvent.touchStart, this.onTouchBegan],
      [NodeEvent.touchMove, this.onTouchMoved],
      [NodeEvent.touchEnd, this.onTouchEnded],
      [NodeEvent.touchCancel, this.onTouchCancelled],
    ];
    for (const [event, handler] of this.touchBindings) {
      if (on) this.node.on(event, handler, this);
      else this.node.off(event, handler, this);
    }
  }

  onTouchBegan(_event: TouchEvent): boolean {
    return true;
  }

  onTouchMoved(_event: TouchEvent): unknown {
    return undefined;
  }

  onTouchEnded(_event: TouchEvent): unknown {
    return undefined;
  }

  onTouchCancelled(_event: TouchEvent): unknown {
    return undefined;
  }

  /** Last step of closing: destroys the view, or hides it until the next time. */
  doHideClean() {
    this.updateAutoReleaseState();
    if (this.autoRelease) this.doDestroy();
    else this.doHide();
    if (this.showParam?.closeCallback) this.showParam.closeCallback = undefined;
  }

  doHide() {
    this.clearObserves();
    if (this.root) this.root.active = false;
  }

  doDestroy() {
    this.isReleased = true;
    if (this.root) {
      Log.d(this._TAG, "------- doDestroy, viewProxy destroy");
      this.root.destroy();
      this.root = undefined;
    } else {
      Log.d(this._TAG, "------- doDestroy, node destroy");
      this.node.destroy();
    }
  }

  /** Decides whether a view is destroyed when it closes. */
  updateAutoReleaseState() {
    if (UIModules.debugAutoRelease) {
      this.autoRelease = true;
      return;
    }
    if (!this.resPath || this.autoRelease) return;
    if (SystemInfo.jumpRetainPrefabs) this.autoRelease = SystemInfo.jumpRetainPrefabs.includes(this.resPath);
    if (core.getModule("Device", false)?.isLowMemory()) this.autoRelease = true;
  }
}
