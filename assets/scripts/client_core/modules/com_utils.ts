import type { Point } from "#engine/geometry";
import { Log } from "#scripts/client_core/reports/log";
import { core } from "./core_module";
import { StrUtilsAbility } from "./str_utils";
import { mixins, TSUtils, TSUtilsAbility } from "./ts_utils";
import { TypeUtils, TypeUtilsAbility } from "./type_utils";

const getCounters = () => (DEBUG_MODEL ? core.getModule("Debug") : undefined);

export class ComUtilsAbility extends mixins(TSUtilsAbility, TypeUtilsAbility, StrUtilsAbility)(class {}) {
  /** Shares a value by name with code that doesn't import it. */
  setGlobal(value: unknown, name: string) {
    $Global[name] = value;
  }

  v2Copy(from: Point, to: Point) {
    to.x = from.x;
    to.y = from.y;
  }

  /** Returns the name of an object for the log. */
  getName(object: unknown) {
    try {
      const named = object as { _TAG?: unknown; name?: unknown } | null | undefined;
      return String(named?._TAG || named?.name || "unknow");
    } catch {
      return "unknow<error>";
    }
  }

  /** Returns the value at a path of keys. Empty keys are skipped. */
  getDataByPaths(data: unknown, keys: (string | number)[], warn = true): unknown {
    let value = data;
    for (const [step, key] of keys.entries()) {
      if (!value) {
        if (warn) Log.w("ComUtilsAbility", "getDataByPaths fail:", step, keys);
        return undefined;
      }
      if (key !== "") value = (value as Record<string, unknown>)[key];
    }
    return value;
  }

  simpleCopy<From extends object, To extends object>(from: From, to: To) {
    return Object.assign(to, from);
  }

  /** Copies nested lists and records. Functions are shared, not copied. */
  deepCopy<Value>(value: Value, copies = new Map<unknown, unknown>()): Value {
    if (typeof value !== "object" || value === null) return value;
    const existing = copies.get(value);
    if (existing) return existing as Value;
    const copy = Array.isArray(value) ? [] : Object.create(Object.getPrototypeOf(value));
    copies.set(value, copy);
    for (const [key, part] of Object.entries(value)) copy[key] = this.deepCopy(part, copies);
    return copy;
  }

  /** Returns a random integer; both ends are included. */
  getRandomInt(low: number, high: number) {
    return low + Math.floor(Math.random() * (high - low + 1));
  }

  compareInt(a: number, b: number) {
    return Math.sign(a - b);
  }

  /** Compares two booleans for sorting: true comes first. */
  compareBool(a: boolean, b: boolean) {
    return Number(b) - Number(a);
  }

  /** Adds to a counter for testers. With `log`, the new count is logged. */
  debugCount(key: string, delta = 1, log = false) {
    const count = getCounters()?.addCount(key, delta);
    if (log && count !== undefined) Log.d("debugCount", key, count);
  }

  debugCountSet(key: string, value: number) {
    getCounters()?.setCount(key, value);
  }

  debugCountClear(key: string) {
    getCounters()?.clearCount(key);
  }
}

export const ComUtils = new ComUtilsAbility();

core.setModule("ComUtils", ComUtils);
core.setModule("TSUtils", TSUtils);
core.setModule("TypeUtils", TypeUtils);

declare module "./core_module" {
  interface CoreServices {
    ComUtils: ComUtilsAbility;
    TSUtils: TSUtilsAbility;
    TypeUtils: TypeUtilsAbility;
  }
}
