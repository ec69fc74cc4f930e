import { Component } from "#engine/component";
import { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import type { BindingChange } from "./obs_agency";
import type { BindingConfig, DeclaredBinding } from "./obs_config";
import { BindType } from "./obs_enum";
import { type BindingHandler, callBindingHandler, Observer } from "./observer";
import type { SubscriberAbility } from "./subscriber_ability";

/** Creates and removes the bindings of their owners. */
class ObsParserClass {
  /**
   * Binds everything that a class observes, and applies the current values. Returns the number of bindings.
   */
  parse(owner: SubscriberAbility, { config }: BindingConfig) {
    let count = 0;
    for (const entry of config) {
      const data = getSource(entry, owner);
      const handler = getHandler(entry, owner);
      if (!data) Log.e(owner._TAG, "obs: no data object for", entry.name);
      else if (this.bindData(data, entry.key, handler, owner, entry.type ?? BindType.Retain)) {
        count++;
        callBindingHandler(handler, owner, Observer.getOrCreate(data).getRefresh(entry.key));
      }
    }
    return count;
  }

  /**
   * Binds a handler to a value. Returns 0 if it is already bound or there is nothing to observe, otherwise 1.
   */
  bindData(
    data: object | undefined,
    path: string,
    handler: BindingHandler,
    owner: SubscriberAbility,
    type = BindType.Once,
    extra?: unknown,
  ) {
    if (!data) return 0;
    const observer = Observer.getOrCreate(data);
    const existing = owner.getBindInfo(observer, path).find((entry) => entry[1] === handler);
    if (existing) {
      // Keep the existing binding, with the longer of the two lifetimes.
      if (type === BindType.Retain) existing[2] = type;
      return 0;
    }
    if (!observer.bind(path, handler, owner)) return 0;
    owner.addBindInfo(observer, path, [extra, handler, type]);
    return 1;
  }

  unbindData(data: object, path: string, handler: BindingHandler, owner: SubscriberAbility) {
    const observer = Observer.getObs(data);
    if (!observer) return 0;
    owner.delBindInfo(observer, path, (entry) => entry[1] === handler);
    return observer.ignore(path, handler, owner);
  }

  unbindAll(data: object, owner: SubscriberAbility) {
    const observer = Observer.getObs(data);
    if (!observer) return 0;
    for (const path of [...(owner.bindInfo?.multiMap.get(observer)?.keys() ?? [])]) {
      owner.delBindInfo(observer, path);
    }
    return observer.ignoreScope(owner);
  }

  /** Returns one path or several as a list. */
  getPaths(paths: string | readonly string[]) {
    return [paths].flat();
  }
}

export const ObsParser = new ObsParserClass();

function getSource({ source }: DeclaredBinding, owner: object): object | undefined {
  if (typeof source === "object") return source;
  return source === $this ? owner : core.getModule(source);
}

function getHandler({ name }: DeclaredBinding, owner: object): BindingHandler {
  const fields = owner as Record<string, unknown>;
  if (typeof fields[name] === "function") return fields[name] as BindingHandler;
  return ({ newVal }: BindingChange) => {
    const bound = fields[name];
    const node = bound instanceof Component ? bound.node : bound;
    if (node instanceof Node) node.active = Boolean(newVal);
  };
}
