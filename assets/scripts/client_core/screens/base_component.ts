import { getComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { NodeParser } from "#scripts/client_core/binding/node_parser";
import { NodeParserAbility } from "#scripts/client_core/binding/node_parser_ability";
import { SubscriberAbility } from "#scripts/client_core/binding/subscriber_ability";
import { type AnyEvent, UIEvents } from "#scripts/client_core/events/event";
import { Notifier, type NotifierCenter } from "#scripts/client_core/events/notifier";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { Log } from "#scripts/client_core/reports/log";
import { DisplayType, UIZorderType } from "./ui_enum";
import { UIUtils } from "./ui_utils";
import "./ui_events";
import { UIParserAbility } from "./ui_parser";
import { UIPropComponent } from "./ui_props_comp";
import type { ScreenStatics } from "./ui_type";

// biome-ignore lint/suspicious/noExplicitAny: handlers take what their caller passes
type Method = (...args: any[]) => unknown;

/**
 * Base of screens and their parts. Subclasses specify the nodes and data that they are bound to. Binding
 * happens once, before the screen gets its parameters. Listeners, timers and data bindings end with the
 * component.
 */
export class BaseComponent extends mixins(
  SubscriberAbility,
  NodeParserAbility,
  UIParserAbility,
)(class extends UIPropComponent {}) {
  override _TAG: string;
  /** Name that the class is registered under. */
  className: string;
  insId: number;
  /** Whether the component or its screen was destroyed. */
  isReleased = false;
  _parseFinished = false;
  displayType = DisplayType.FreeFloat;
  /** Whether data bindings are paused while the component is disabled. */
  onEnableRestoreObs = true;
  zOrder = UIZorderType.None;
  /** Path of the screen's prefab, from a static field of the class. */
  declare resPath?: string;

  constructor() {
    super();
    this.className = getComponentName(this.constructor as typeof BaseComponent);
    this.insId = IDGenerate.getID(this.className);
    this._TAG = `[BaseComponent/${this.className}.${this.insId}]`;
    this._initStatics();
  }

  get isAlive() {
    return this.isValid && this.node.isValid && !this.isReleased;
  }

  _initStatics() {
    const { resPath } = this.constructor as ScreenStatics;
    if (resPath) this.resPath = resPath;
  }

  /** Sets values from a prefab or a binding. */
  _initParams(params: Record<string, unknown>) {
    NodeParser.initParams(this, params);
  }

  override onLoad() {
    this.initParse();
  }

  /** Binds the component when its prefab is instantiated or when it loads, whichever happens first. */
  initParse() {
    if (this._parseFinished) return;
    this._parseFinished = true;
    this.parseUI();
    this.parseNode();
    this.parseObserves();
  }

  override onEnable() {
    if (this.onEnableRestoreObs) this.continueObsAction();
    this.sendEnableEvent();
  }

  override onDisable() {
    if (this.onEnableRestoreObs) this.pauseObsAction();
    this.sendDisableEvent();
  }

  override onDestroy() {
    Notifier.trigger(UIEvents.VIEW_ON_DESTROY, `[BaseComponent/${this.className}]`);
    this.stopTimer();
    this.removeListeners();
  }

  override destroy() {
    this.isReleased = true;
    super.destroy();
    // Clean up here, because `onDestroy` isn't called if the component was bound but never shown.
    this.removeListeners();
  }

  private removeListeners() {
    this.clearObserves(true);
    Notifier.ignoreScope(this);
  }

  /** Screens override this to announce that they have opened. */
  sendEnableEvent() {}

  /** Screens override this to announce that they have closed. */
  sendDisableEvent() {}

  addChild(node: Node, index?: number) {
    this.node.addChild(node, index);
  }

  /** Finds a node by child names joined by dots. */
  find(path: string, from: Node = this.node) {
    return from.find(path);
  }

  getChildByName(name: string) {
    return this.node.getChildByName(name);
  }

  loadPrefab(path: string, parent?: Node, callback?: (node: Node) => void) {
    AssetsLoader.loadPrefab(path, (error, prefab) => {
      if (error || !prefab) {
        Log.d(this._TAG, "loadPrefab error", path, error);
        return;
      }
      const node = UIUtils.instantiate(prefab);
      if (parent?.isValid) parent.addChild(node);
      callback?.(node);
    });
  }

  /** Calls back every `interval` seconds, the first time immediately unless there is a delay. */
  setTimer(interval: number, callback: (seconds: number) => void, delay = 0, repeat?: number) {
    this.schedule(callback, interval, repeat, delay || undefined);
    if (!delay) callback.call(this, 0);
  }

  stopTimer(callback?: (seconds: number) => void) {
    if (callback) this.unschedule(callback);
    else this.unscheduleAll();
  }

  /**
   * Registers a listener for each event: the method with the prefix and the event's name, such as
   * `onENEMY_DEAD`. Not for events of `regEvent`, because their names contain a dot.
   */
  fastReg(bus: NotifierCenter, prefix: string, names: AnyEvent[]) {
    for (const name of names) {
      const method = (this as unknown as Record<string, unknown>)[prefix + name];
      if (typeof method === "function") bus.listen(name, method as Method, this);
      else Log.w(this._TAG, "fastReg ", prefix + name, "not function !");
    }
  }

  /** Wraps a callback so that calls are ignored once the screen has been removed. */
  safeCall<Args extends unknown[]>(callback: (...args: Args) => unknown) {
    return (...args: Args) => {
      if (typeof callback !== "function") Log.e(this._TAG, "safeCall ", callback, "not function !");
      else if (this.isAlive) return callback.apply(this, args);
      else Log.d(this._TAG, "safeCall ", callback, "cancel !");
      return undefined;
    };
  }
}
