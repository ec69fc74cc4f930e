import type { ComponentKey, ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { screenScripts } from "#scripts/client_core/modules/chunks";
import { listenToLateEvent } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { ConfigObject } from "#scripts/client_core/settings/config_object";
import { BaseWindow } from "./base_window";
import { SceneManager } from "./scene_manager";
import { UIModules } from "./ui";
import type { UIProps } from "./ui_props_comp";
import { UIPropsUpdater } from "./ui_props_update";
import { UIUtils } from "./ui_utils";
import { type CustomView, ViewCustom } from "./view_custom";
import { type Screen, ViewProxy } from "./view_proxy";

const MAIN_FACTORY = "ViewFactory/Main";

declare module "#scripts/client_core/events/event" {
  interface ViewRequest {
    uiProps?: UIProps;
    /** Name of the factory. The default is the one for windows. */
    vFactory?: string;
  }
}

/** Opens screens by name. Each is in a `ViewProxy` below the factory's root node, the last one on top. */
export class ViewFactoryClass extends ConfigObject {
  /** All factories, in the order in which their screens overlap, lowest first. */
  static readonly ViewFactorys: ViewFactoryClass[] = [];
  static MainViewFactory: ViewFactoryClass;

  /** Whether a memory warning destroys hidden screens. */
  $memoryWarningClean = false;
  viewRoot: Node | undefined = undefined;
  /** Node names that lead to the root in each new scene. */
  viewRootPaths: string[] | undefined = undefined;
  rootZorder = 0;
  /** Whether screens can be opened. */
  active = true;
  private readonly _TAG: string;

  static create(name: string) {
    return new ViewFactoryClass(name);
  }

  constructor(readonly name: string) {
    super();
    this._sysConfigKey = name;
    this._TAG = `[${name}]`;
    ViewFactoryClass.ViewFactorys.push(this);
    Notifier.listen(FrameEvent.VIEW_EVENT, this.onViewControlEvent, this);
    Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, this.onBooted, this, true);
  }

  // Root

  setRootPath(path: string) {
    this.viewRootPaths = path.split(".");
  }

  /** Sets the root to a node, or to the one at a path of names that starts at the canvas. */
  init(root: Node | string[]) {
    if (Array.isArray(root)) {
      this.viewRootPaths = root;
      this.viewRoot = UIUtils.getNodeByPath(root.join("."), UIUtils.getCanvas());
    } else {
      this.viewRootPaths = UIUtils.getNodePathFromScene(root);
      this.viewRoot = root;
    }
    this.rootZorder = 1000 * this.viewRootPaths.length + (this.viewRoot?.siblingIndex ?? 0);
    ViewFactoryClass.ViewFactorys.sort((a, b) => a.rootZorder - b.rootZorder);
  }

  /** Returns the root in the running scene, if there is one. */
  checkViewRoot() {
    if (this.viewRoot?.isValid) return this.viewRoot;
    this.viewRoot = undefined;
    const isMain = this === ViewFactoryClass.MainViewFactory;
    const root = isMain ? SceneManager.getUIRootNode(true) : this.viewRootPaths;
    if (root) this.init(root);
    return this.viewRoot;
  }

  // Opening

  popWindow(key: ComponentKey, param?: unknown, uiProps?: UIProps) {
    this.showView(key, param, uiProps);
  }

  showView(key: ComponentKey, param?: unknown, uiProps?: UIProps) {
    const { viewClass, comName: name } = UIUtils.toNameClass(key);
    const root = this.checkViewRoot();
    if (!root) return Log.w(this._TAG, "showView", name, "fail, viewRoot invalid...");
    if (!this.active) return Log.w(this._TAG, "showView", name, "cancel, factory not active...");
    if (!viewClass && screenScripts.isLoading) return this.showOnceLoaded(root, name, param, uiProps);
    if (!viewClass) {
      Log.e(this._TAG, `unknown window "${name}": is its class imported in screens.ts?`);
      return UIUtils.showTip(`${name}:要打开的界面未找到对应的类... `);
    }
    UIPropsUpdater.activeConfig(viewClass, name);
    const { resPath = "", dependentAssets } = viewClass;
    Log.d(this._TAG, "will showView ", name, resPath);
    const args = [param, uiProps];
    if (this.showExistingScreen(name, args)) return;
    const proxy = new ViewProxy(name, viewClass, this);
    root.addChild(proxy);
    proxy.loadRes(undefined, [resPath, dependentAssets], args);
  }

  /** Opens a placeholder until the screen's script has loaded, so that the screen can already be closed. */
  private showOnceLoaded(root: Node, name: ComponentName, param?: unknown, uiProps?: UIProps) {
    if (this.findView(name).length > 0) return;
    const proxy = new ViewProxy(name, BaseWindow, this);
    root.addChild(proxy);
    screenScripts.whenLoaded(() => {
      if (!proxy.isValid) return;
      proxy.destroy();
      this.showView(name, param, uiProps);
    });
  }

  /** Opens a plain window with the given fields, or with those registered under its name. */
  showCustomView(name: string, options: { param?: unknown; static?: CustomView } = {}, bundleName?: string) {
    const staticProps = options.static ?? ViewCustom.getStaticProps(name);
    const root = this.checkViewRoot();
    if (!root) return Log.w(this._TAG, "showCustomView", name, "fail, viewRoot invalid...");
    if (!this.active) return Log.w(this._TAG, "showCustomView", name, "cancel, factory not active...");
    if (!staticProps) return Log.w(this._TAG, "showCustomView", name, "fail, staticConfig invalid...");
    const args = [options.param];
    if (this.showExistingScreen(name, args)) return;
    const proxy = new ViewProxy(name, BaseWindow, this);
    proxy.initStatics({ ...staticProps, autoRelease: true });
    root.addChild(proxy);
    proxy.loadRes(bundleName, [staticProps.resPath, staticProps.dependentAssets], args);
  }

  /**
   * Shows a screen that already exists again, unless it may have several instances. Returns false if a new
   * one has to be created. While a screen is still loading, it keeps its first arguments, and no second
   * instance is created.
   */
  private showExistingScreen(name: string, args: unknown[]) {
    const top = this.findView(name)[0];
    if (!top?.isValid || top.getMainComp()?.duplicate) return false;
    Log.d(this._TAG, "view is exist show it: ", name);
    top.fresh(args);
    return true;
  }

  // Finding

  /** Proxies of all screens, the top one first. Includes hidden screens, and those that are still loading. */
  private get proxies(): ViewProxy[] {
    const children = this.checkViewRoot()?.children ?? [];
    return children.filter((child) => child instanceof ViewProxy).reverse();
  }

  /** Whether a screen is still loading or is closing, and so can't be used. */
  get isMoving() {
    return this.proxies.some((proxy) => proxy.activeInHierarchy && !proxy.getMainComp()?.isShow);
  }

  findWindow(name: string) {
    const found = this.proxies.filter((proxy) => proxy.viewName === name);
    Log.d(this._TAG, "find view count: ", found.length);
    return found;
  }

  findView(name: string) {
    return this.findWindow(name);
  }

  /** Returns the loaded screens: with true only the visible ones, with false only the others. */
  getAllViews(filter?: boolean): Screen[] {
    const screens = this.proxies.map((proxy) => proxy.getMainComp()).filter((screen) => screen !== undefined);
    if (typeof filter !== "boolean") return screens;
    return screens.filter((screen) => screen.node.activeInHierarchy === filter);
  }

  getAllViewsInfo() {
    return this.proxies.map((proxy) => `${proxy.viewName}.${proxy.getMainComp()?.isShow ?? "empty"}`);
  }

  // Closing

  closeWindow(key: ComponentKey) {
    for (const proxy of this.findWindow(UIUtils.toNameClass(key).comName)) {
      const screen = proxy.getMainComp();
      if (screen) screen.close();
      else proxy.destroy();
    }
  }

  hideView(key: ComponentKey) {
    this.closeWindow(key);
  }

  closeAllWindow(excludes: string[] = []) {
    const closedNames: string[] = [];
    for (const proxy of this.proxies) {
      const screen = proxy.getMainComp();
      if (!screen || excludes.includes(proxy.viewName)) continue;
      closedNames.push(proxy.viewName);
      screen.close();
    }
    Log.d(this._TAG, "hideAll , excludes:", excludes, closedNames);
  }

  hideAll(excludes?: string[]) {
    this.closeAllWindow(excludes);
  }

  /** Closes the other screens that have `hideByOther`. */
  hideOthers(name: string) {
    for (const proxy of this.proxies) {
      const screen = proxy.getMainComp();
      if (proxy.viewName !== name && screen?.hideByOther) screen.close();
    }
  }

  // Events

  onViewControlEvent(request?: ViewRequest) {
    if (!request) return Log.e(this._TAG, "VIEW_EVENT params invalid!");
    const { action, name, param, uiProps, vFactory = MAIN_FACTORY } = request;
    if (vFactory !== this.name) return;
    if (action === "show" && name) this.showView(name, param, uiProps);
    else if (action === "hide" && name) this.hideView(name);
    else if (action === "hideAll") this.hideAll();
    else Log.e(this._TAG, "VIEW_EVENT params.action invalid!", request);
  }

  private onBooted() {
    listenToLateEvent("ON_MEMORY_WARNING", this.onMemoryWarning, this);
  }

  onMemoryWarning() {
    if (!this.$memoryWarningClean || !this.viewRoot?.isValid) return;
    const hidden = this.getAllViews(false);
    for (const screen of hidden) screen.doDestroy();
    const names = hidden.map((screen) => screen.className);
    Log.i(this._TAG, "onMemoryWarning clean views: ", hidden.length, names);
  }
}

/** The factory for all windows. */
export const ViewFactory = ViewFactoryClass.create(MAIN_FACTORY);

ViewFactoryClass.MainViewFactory = ViewFactory;
UIModules.setModule("ViewFactory", ViewFactory);

declare module "./ui" {
  interface UIServices {
    ViewFactory: ViewFactoryClass;
  }
}
