import type { ComponentClass } from "#engine/component";
import { downloadQueue } from "#engine/download_queue";
import { Node, NodeEvent } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import { Align } from "#engine/widgets/align";
import { InputBlocker } from "#engine/widgets/input_blocker";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader, type LoadItem } from "#scripts/client_core/assets/assets_loader";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import type { BaseView } from "./base_view";
import { BuiltinMaskComp } from "./builtin_mask_comp";
import "./ui_events";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { loadingTracker } from "./loading_tracker";
import { UIZorderType } from "./ui_enum";
import { UIUtils } from "./ui_utils";
import type { ViewFactoryClass } from "./view_factory";

/** What a factory requires of the screens that it opens. */
export interface Screen extends BaseView {
  show(param?: unknown, uiProps?: unknown): void;
  close(...args: unknown[]): void;
  /** Whether several instances may be open. */
  duplicate?: boolean;
  /** Whether the screen closes when another one opens that hides others. */
  hideByOther?: boolean;
  /** Whether the screen blocks touches on everything below it. */
  isScreenAdapt?: boolean;
}

/** An asset that loads before the screen's prefab. With `high`, only on fast devices. */
export interface DependentAsset extends LoadItem {
  high?: boolean;
}

const getDevice = () => core.getModule("Device", false);

/** Contains one screen of a factory, from the request until the screen is destroyed. */
export class ViewProxy extends Node {
  readonly isViewProxy = true;
  /**
   * Seconds that a screen may take to load. Shortly afterwards it is given up, unless files are still
   * arriving on a slow connection.
   */
  closeTime = 8;
  /** Fields of a custom screen, which has no class of its own. */
  staticConfig: Record<string, unknown> | undefined = undefined;
  zOrder = UIZorderType.None;
  maskOpacityComp: BuiltinMaskComp | undefined = undefined;
  maskOpacity = 0;
  blockInput: Node | undefined = undefined;
  /** Number of active blocks on touches below the screen. */
  bottomBlock = 0;
  /** Number of active blocks on all touches, including those on the screen itself. */
  topBlock = 0;
  /** Arguments to show the screen with. */
  private args: unknown[] = [];
  private readonly _TAG: string;

  constructor(
    readonly viewName: string,
    readonly viewClass: ComponentClass,
    readonly viewFactory: ViewFactoryClass,
  ) {
    super(viewName);
    this._TAG = `[ViewProxy/${viewName}]`;
    const { width, height } = UIUtils.getScreenSize();
    this.setSize(width, height);
    this.addComponent(Align, { screen: true, left: 0, right: 0, top: 0, bottom: 0 });
    this.on(NodeEvent.size, this.fitLayers, this);
    loadingTracker.begin(this);
  }

  initStatics(statics: Record<string, unknown>) {
    this.staticConfig = statics;
  }

  /** Returns the screen once it has loaded. */
  getMainComp(): Screen | undefined {
    return this.getChildByName(this.viewName)?.getComponent(this.viewClass) as Screen | undefined;
  }

  /** Shows a loaded screen again. While it is loading, nothing happens. */
  fresh(args: unknown[]) {
    this.getMainComp()?.show(...args);
  }

  setOpacity(value: number) {
    this.opacity = value;
  }

  // Order

  setZorder(type: UIZorderType) {
    this.zOrder = type;
    if (type !== UIZorderType.None) this.setTopZorder();
    if (type === UIZorderType.Top) this.keepTopZorder();
  }

  setTopZorder() {
    this.siblingIndex = -1;
  }

  /** Hook for factories whose screens must stay above later ones. */
  keepTopZorder() {}

  // Backdrop and touches

  setMaskOpacity(value: number) {
    this.maskOpacity = value;
    if (this.maskOpacityComp) this.maskOpacityComp.opacity = value;
    else this.initMask();
  }

  initMask() {
    const mask = new Node("mask");
    mask.scale = 1.2;
    this.maskOpacityComp = mask.addComponent(BuiltinMaskComp, { opacity: this.maskOpacity });
    this.fitLayers();
    this.addChild(mask, 0);
  }

  setBottomBlock(on: boolean) {
    this.bottomBlock = Math.max(0, this.bottomBlock + (on ? 1 : -1));
    this.updateBlock();
  }

  setTopBlock(on: boolean) {
    this.topBlock = Math.max(0, this.topBlock + (on ? 1 : -1));
    this.updateBlock();
  }

  private updateBlock() {
    const on = this.topBlock + this.bottomBlock > 0;
    if (!this.isValid || (!on && !this.blockInput)) return;
    this.blockInput ??= this.addChild(new Node("block"));
    this.fitLayers();
    const blocker = this.blockInput.getComponent(InputBlocker) ?? this.blockInput.addComponent(InputBlocker);
    blocker.enabled = on;
    this.blockInput.siblingIndex = this.topBlock > 0 ? -1 : 0;
  }

  private fitLayers() {
    const { width, height } = UIUtils.getScreenSize();
    this.maskOpacityComp?.node.setSize(width, height);
    this.blockInput?.setSize(width, height + 200);
  }

  // Loading

  /** Loads the prefab, from a bundle if one is named, and shows the screen with these arguments. */
  loadRes(
    bundleName: string | undefined,
    [resPath, dependentAssets = []]: [resPath: string, dependentAssets?: DependentAsset[]],
    args: unknown[],
  ) {
    const pauseKey = `loadRes:${resPath}`;
    this.args = args;
    Timer.setTimer(this, this.onRemoveRoot, this.closeTime + 0.5, 0);
    AssetsDownload.asyncPause(pauseKey);
    const complete = (error?: Error, prefab?: Prefab) => {
      loadingTracker.end(this);
      AssetsDownload.asyncPause(2);
      AssetsDownload.asyncContinue(pauseKey);
      // Stop if the screen was closed or given up in the meantime.
      if (!this.isValid) return;
      Timer.cancelTimer(this, this.onRemoveRoot);
      if (prefab) this.attachToScene(prefab, resPath, args);
      else {
        Log.e(this._TAG, "createWindow error:", error);
        this.giveUp();
      }
    };
    const loadPrefab = () => AssetsLoader.loadPrefab({ res: resPath, smName: bundleName, complete });
    const first = dependentAssets.filter(({ high }) => !high || getDevice()?.highBenchMarkLevel());
    if (first.length > 0) AssetsLoader.loads(first, loadPrefab);
    else loadPrefab();
  }

  /** Gives up a screen that takes too long to load, unless files are still arriving. */
  onRemoveRoot() {
    if (downloadQueue.isReceiving) {
      Timer.setTimer(this, this.onRemoveRoot, 1, 0);
      return;
    }
    getDevice()?.showToast(core.getModule("I18N", false)?.getCfgString("i18n_12674") ?? "i18n_12674");
    this.giveUp();
  }

  /**
   * Also ends the loading indicator, because a screen may be closed while it loads, or removed with its
   * scene.
   */
  protected override destroyTree() {
    loadingTracker.end(this);
    super.destroyTree();
  }

  private giveUp() {
    this.destroy();
    Notifier.trigger(UIEvents.VIEW_LOAD_FAILED, this.viewName, this.args);
  }

  private attachToScene(prefab: Prefab, resPath: string, args: unknown[]) {
    this.destroyOnError(() => {
      const node = UIUtils.instantiate(prefab);
      const show = () => this.showView(node, this.viewName, resPath, args);
      // The node owns the call, not the proxy: if the proxy is removed in the meantime, the node still has to
      // be destroyed.
      if (SystemInfo.uiInstantiateNextFrame) scheduler.once(node, show);
      else show();
    });
  }

  /** Passes the instantiated prefab to its screen, which then shows itself. */
  showView(node: Node, name: string, resPath: string, args: unknown[]) {
    if (!this.isValid) {
      node.destroy();
      return;
    }
    this.destroyOnError(() => {
      const screen = this.addScreenTo(node);
      screen.initProxy(this, resPath);
      screen.init(...args);
      node.name = name;
      this.addChild(node);
      if (screen.isScreenAdapt) this.setBottomBlock(true);
    });
  }

  private addScreenTo(node: Node) {
    const screen = this.staticConfig
      ? node.addComponent(this.viewClass, this.staticConfig)
      : UIUtils.addScriptComponent(node, this.viewClass);
    return screen as Screen;
  }

  /**
   * Removes a screen that fails while it opens. Otherwise it would keep its name and block touches forever.
   */
  private destroyOnError(step: () => void) {
    try {
      step();
    } catch (error) {
      reportException(this._TAG, "createWindow error:", error);
      this.destroy();
    }
  }
}
