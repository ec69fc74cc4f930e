import { NotifierCenter } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { ObsOpt } from "./obs_enum";

/** A change, as passed to the handler of a binding. */
export interface ObsChange<Value = unknown> {
  /** The path, or the key of a map's entry. */
  key: string;
  newVal: Value;
  oldVal: Value;
  opt: ObsOpt;
}

/** An observed value of a data object. */
export interface Agency {
  id: number;
  value: unknown;
  /** Triggers an event for each change, named after the value's path. */
  notifier: NotifierCenter;
}

const FIELD_PREFIX = "_set_agency_";

type Agencies = Record<string, Agency>;

/** Defines a field that can't be changed and isn't enumerable. */
export function defineReadOnly(data: object, field: string, value: unknown) {
  Object.defineProperty(data, field, { value });
}

/** Returns the observed values of a data object, by path. */
export function observedValuesOf(data: object): Agencies {
  if (!Object.hasOwn(data, FIELD_PREFIX)) defineReadOnly(data, FIELD_PREFIX, Object.create(null));
  return (data as { [FIELD_PREFIX]: Agencies })[FIELD_PREFIX];
}

export function makeAgency(data: object, path: string, value: unknown): Agency {
  const notifier = new NotifierCenter(`[obs/Agency(${ComUtils.getName(data)}.${path})]`);
  // The value may be a secret, so keep it out of the log.
  notifier.closeEventLog(path);
  const agency = { id: IDGenerate.getID("obs_agency"), value, notifier };
  observedValuesOf(data)[path] = agency;
  return agency;
}

function optOf(oldVal: unknown, newVal: unknown) {
  if (!oldVal && newVal) return ObsOpt.Add;
  if (oldVal && !newVal) return ObsOpt.Delete;
  return ObsOpt.Update;
}

/** Stores the new value and notifies the handlers. */
export function updateValue(agency: Agency, path: string, newVal: unknown, oldVal = agency.value) {
  agency.value = newVal;
  const change: ObsChange = { key: path, newVal, oldVal, opt: optOf(oldVal, newVal) };
  agency.notifier.trigger(path, change);
}
