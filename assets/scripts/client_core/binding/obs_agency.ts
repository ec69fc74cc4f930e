import { NotifierCenter } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { IDGenerate } from "#scripts/client_core/modules/id_generate";
import { ObsOpt } from "./obs_enum";

/** A change, as passed to the handler of a binding. */
export interface BindingChange<Value = unknown> {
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

const OBSERVED_VALUES_FIELD = "_set_agency_";

type Agencies = Record<string, Agency>;

/** Defines a field that can't be changed and isn't enumerable. */
export function defineReadOnly(data: object, field: string, value: unknown) {
  Object.defineProperty(data, field, { value });
}

/** Returns the observed values of a data object, by path. */
export function getObservedValues(data: object): Agencies {
  if (!Object.hasOwn(data, OBSERVED_VALUES_FIELD))
    defineReadOnly(data, OBSERVED_VALUES_FIELD, Object.create(null));
  return (data as { [OBSERVED_VALUES_FIELD]: Agencies })[OBSERVED_VALUES_FIELD];
}

export function createAgency(data: object, path: string, value: unknown): Agency {
  const notifier = new NotifierCenter(`[obs/Agency(${ComUtils.getName(data)}.${path})]`);
  // The value may be a secret, so keep it out of the log.
  notifier.closeEventLog(path);
  const agency = { id: IDGenerate.getID("obs_agency"), value, notifier };
  getObservedValues(data)[path] = agency;
  return agency;
}

function getChangeKind(oldVal: unknown, newVal: unknown) {
  if (!oldVal && newVal) return ObsOpt.Add;
  if (oldVal && !newVal) return ObsOpt.Delete;
  return ObsOpt.Update;
}

/** Stores the new value and notifies the handlers. */
export function updateValue(agency: Agency, path: string, newVal: unknown, oldVal = agency.value) {
  agency.value = newVal;
  const change: BindingChange = { key: path, newVal, oldVal, opt: getChangeKind(oldVal, newVal) };
  agency.notifier.trigger(path, change);
}
