import { TypeUtils } from "#scripts/client_core/modules/type_utils";
import { Log } from "#scripts/client_core/reports/log";
import { type Agency, createAgency, defineReadOnly, getObservedValues, updateValue } from "./obs_agency";

export interface RecordMap {
  get(key: string | number): unknown;
}

type MapWatcher = (map: RecordMap, key: string | number, oldVal: unknown, newVal: unknown) => void;
export type MapHandler = (map: RecordMap, watcher: MapWatcher) => void;

const TAG = "AgencyGameObjectMap";

/** Observes the entries of the maps in the player's record. */
export const AgencyGameObjectMap = {
  register_handler: undefined as MapHandler | undefined,
  unregister_handler: undefined as MapHandler | undefined,
  defineReadOnly,

  initHandler(register: MapHandler, unregister: MapHandler) {
    this.register_handler = register;
    this.unregister_handler = unregister;
  },

  check(value: unknown): value is RecordMap {
    return TypeUtils.isGameObjectMap(value);
  },

  getValue(map: RecordMap, [key]: string[]) {
    return map.get(key);
  },

  /** Returns the observed entry of a map, and creates it if needed unless `create` is false. */
  getRecord(map: RecordMap, key: string | number, create = true): Agency | undefined {
    if (!this.register_handler) {
      const hint = "call initGameObject(register_handler, unregister_handler) first";
      Log.e(TAG, "getRecord register_handler invalid...", hint);
      return undefined;
    }
    const path = String(key);
    const existing = getObservedValues(map)[path];
    if (existing || !create) return existing;
    const agency = createAgency(map, path, map.get(path));
    this.register_handler(map, (_map, entry, oldVal, newVal) => {
      if (String(entry) === path && oldVal !== newVal) updateValue(agency, path, newVal, oldVal);
    });
    return agency;
  },
};
