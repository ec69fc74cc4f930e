import { reportException } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import type { Agency, BindingChange } from "./obs_agency";
import { observeObject } from "./obs_agency_defprop";
import { AgencyGameObjectMap } from "./obs_agency_gameobject";
import { getRecordValue, isGameRecord, observeRecord } from "./obs_agency_gameobject_proto";
import { ObsOpt } from "./obs_enum";

// biome-ignore lint/suspicious/noExplicitAny: each handler declares the type of its value
export type BindingHandler = (change: BindingChange<any>) => unknown;

/** Owner of bindings. Its handlers aren't called while it is inactive. */
export interface BindingOwner {
  obsActive?: boolean;
}

interface Binding {
  path: string;
  handler: BindingHandler;
  owner: BindingOwner;
}

/** Runs a handler. A failure is only reported, so that the remaining handlers still run. */
export function callBindingHandler(handler: BindingHandler, owner: BindingOwner, change: BindingChange) {
  try {
    handler.call(owner, change);
  } catch (error) {
    reportException("obs", `a handler of ${change.key} failed:`, error);
  }
}

/** Notifies all handlers that observe one data object. */
export class Observer {
  private static readonly observers = new WeakMap<object, Observer>();

  readonly id = IDGenerate.getID("observer");
  private bindings: readonly Binding[] = [];
  private readonly agencyByPath = new Map<string, Agency>();

  constructor(readonly data: object) {}

  static getObs(data: object) {
    return Observer.observers.get(data);
  }

  static getOrCreate(data: object) {
    const observer = Observer.observers.get(data) ?? new Observer(data);
    Observer.observers.set(data, observer);
    return observer;
  }

  getPropByName(data: object, names: string[]): unknown {
    if (AgencyGameObjectMap.check(data)) return AgencyGameObjectMap.getValue(data, names);
    if (isGameRecord(data)) return getRecordValue(data, names.join("."));
    return ComUtils.getDataByPaths(data, names, false);
  }

  /** Returns a change that reports the current value again. */
  getRefresh(path: string): BindingChange {
    const value = this.getPropByName(this.data, path.split("."));
    return { key: path, newVal: value, oldVal: value, opt: ObsOpt.Refresh };
  }

  /** Calls the handler with each change at the path. Returns false if there is nothing to observe. */
  bind(path: string, handler: BindingHandler, owner: BindingOwner) {
    const agency = this.agencyByPath.get(path) ?? this.observe(path);
    if (!agency) return false;
    if (!this.agencyByPath.has(path)) agency.notifier.listen(path, this.notifyHandlers, this);
    this.agencyByPath.set(path, agency);
    this.bindings = [...this.bindings, { path, handler, owner }];
    return true;
  }

  /** Removes a handler from a path. Returns the number of removed bindings. */
  ignore(path: string, handler: BindingHandler, owner: BindingOwner) {
    return this.remove(
      (binding) => binding.path === path && binding.handler === handler && binding.owner === owner,
    );
  }

  ignoreScope(owner: BindingOwner) {
    return this.remove((binding) => binding.owner === owner);
  }

  private observe(path: string): Agency | undefined {
    const { data } = this;
    if (AgencyGameObjectMap.check(data)) return AgencyGameObjectMap.getRecord(data, path);
    return isGameRecord(data) ? observeRecord(data, path) : observeObject(data, path);
  }

  private notifyHandlers(change: BindingChange) {
    for (const binding of this.bindings) {
      const { path, handler, owner } = binding;
      // Skip handlers that an earlier one has removed.
      if (path !== change.key || owner.obsActive === false || !this.bindings.includes(binding)) continue;
      callBindingHandler(handler, owner, change);
    }
  }

  private remove(matches: (binding: Binding) => boolean) {
    const before = this.bindings.length;
    this.bindings = this.bindings.filter((binding) => !matches(binding));
    for (const [path, agency] of this.agencyByPath) {
      if (this.bindings.some((binding) => binding.path === path)) continue;
      agency.notifier.ignore(path, this.notifyHandlers, this);
      this.agencyByPath.delete(path);
    }
    return before - this.bindings.length;
  }
}
