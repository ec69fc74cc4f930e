import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { MultiMap } from "#scripts/client_core/modules/multi_map_ability";
import { Log } from "#scripts/client_core/reports/log";
import { collectStatics } from "#scripts/client_core/screens/ui_type";
import type { BindingConfig } from "./obs_config";
import { BindType } from "./obs_enum";
import { ObsParser } from "./obs_parser";
import { type BindingHandler, callBindingHandler, Observer } from "./observer";

type BindEntry = [extra: unknown, handler: BindingHandler, type: BindType];

/**
 * Lets a component observe fields of data objects. Its handlers are called with each change while it is
 * active.
 */
export class SubscriberAbility {
  declare _TAG: string;
  /**
   * Handlers aren't called while this is false. It becomes true with the first binding, unless it was set
   * before.
   */
  declare obsActive?: boolean;
  declare bindInfo?: MultiMap<Observer, string, BindEntry>;

  /** Creates the data bindings of the class, or those that are configured for this component alone. */
  parseObserves(config?: BindingConfig) {
    const { getCustomProps } = this as { getCustomProps?(name: string): BindingConfig | undefined };
    const ownConfig = getCustomProps?.call(this, "obsConfig") ?? config;
    const configs = ownConfig ? [ownConfig] : collectStatics(this, "obsConfig");
    this.countBindings(configs.reduce((count, each) => count + ObsParser.parse(this, each), 0));
  }

  bindData(
    data: object | undefined,
    path: string,
    handler: BindingHandler,
    type = BindType.Once,
    extra?: unknown,
  ) {
    this.countBindings(ObsParser.bindData(data, path, handler, this, type, extra));
  }

  unbindData(data: object, path: string, handler: BindingHandler) {
    this.countBindings(-ObsParser.unbindData(data, path, handler, this));
  }

  unbindAll(data: object) {
    this.countBindings(-ObsParser.unbindAll(data, this));
  }

  /** Calls every handler with the current value. */
  refreshAllObs() {
    for (const [observer, lists] of [...(this.bindInfo?.multiMap ?? [])]) {
      for (const path of [...lists.keys()]) this.refreshPath(observer, path);
    }
  }

  refreshObs(data: object, paths: string | readonly string[]) {
    const observer = Observer.getObs(data);
    if (observer) for (const path of ObsParser.getPaths(paths)) this.refreshPath(observer, path);
  }

  /** Removes the bindings that last until the screen hides, or all of them with `all`. */
  clearObserves(all = false) {
    const { bindInfo } = this;
    if (!bindInfo || bindInfo.multiMap.size === 0) return;
    if (all) this.dropAll(bindInfo);
    else this.dropTemporary(bindInfo);
  }

  pauseObsAction() {
    if (!this.bindInfo || this.obsActive === false) return;
    this.obsActive = false;
    Log.d(this._TAG, "pauseObsAction");
  }

  /**
   * Resumes the bindings, and calls every handler with the current value, which may have changed in the
   * meantime.
   */
  continueObsAction() {
    if (!this.bindInfo || this.obsActive !== false) return;
    this.obsActive = true;
    Log.d(this._TAG, "continueObsAction");
    this.refreshAllObs();
  }

  addBindInfo(observer: Observer, path: string, entry: BindEntry) {
    this.obsActive ??= true;
    this.bindInfo ??= new MultiMap(`[obs/MultiMap(Subscriber-${this._TAG})]`);
    this.bindInfo.addMap(observer, path, entry);
  }

  getBindInfo(observer: Observer, path: string) {
    return this.bindInfo?.getMap(observer, path) ?? [];
  }

  delBindInfo(observer: Observer, path: string, matches?: (entry: BindEntry) => boolean) {
    return this.bindInfo?.delMap(observer, path, matches) ?? 0;
  }

  private refreshPath(observer: Observer, path: string) {
    for (const [, handler] of this.getBindInfo(observer, path)) {
      callBindingHandler(handler, this, observer.getRefresh(path));
    }
  }

  private dropAll(bindInfo: MultiMap<Observer, string, BindEntry>) {
    let count = 0;
    for (const observer of bindInfo.multiMap.keys()) count += observer.ignoreScope(this);
    bindInfo.multiMap.clear();
    Log.d(this._TAG, "clearObserves cleanRetain:", count);
    this.countBindings(-count);
  }

  private dropTemporary(bindInfo: MultiMap<Observer, string, BindEntry>) {
    const removedCounts: Record<string, number> = {};
    for (const [observer, lists] of [...bindInfo.multiMap]) {
      for (const [path, entries] of [...lists]) {
        const temporary = entries.filter(([, , type]) => type !== BindType.Retain);
        if (temporary.length === 0) continue;
        for (const [, handler] of temporary) observer.ignore(path, handler, this);
        removedCounts[path] = (removedCounts[path] ?? 0) + temporary.length;
        bindInfo.delMap(observer, path, (entry) => temporary.includes(entry));
      }
      if (!bindInfo.multiMap.has(observer)) Log.d(this._TAG, "clearObserves delete", observer.id);
    }
    Log.d(this._TAG, "clearObserves needRemoves", removedCounts);
    this.countBindings(-Object.values(removedCounts).reduce((sum, count) => sum + count, 0));
  }

  private countBindings(change: number) {
    if (change) ComUtils.debugCount(`obs${this._TAG}`, change);
  }
}
