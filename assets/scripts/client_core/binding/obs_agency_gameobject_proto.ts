import { type Agency, createAgency, getObservedValues, updateValue } from "./obs_agency";

/** A record of the player's data. Its class can't be imported here, so it is recognized by this field. */
export type GameRecord = object & { readonly _dirtys: unknown };

/** Reads a value of a record. The path is made of field names joined by ".". */
export type PathReader = (record: GameRecord, path: string) => unknown;

/**
 * Registers an updater for a class of records. It is called with each record of that class in which the
 * field, or anything inside it, changed.
 */
export type UpdaterRegistration = (
  record: GameRecord,
  field: string,
  updater: (changed: GameRecord) => void,
) => void;

let readPath: PathReader = () => undefined;
let register: UpdaterRegistration | undefined;

export function initRecords(reader: PathReader, registration: UpdaterRegistration) {
  readPath = reader;
  register = registration;
}

export const isGameRecord = (value: object): value is GameRecord => "_dirtys" in value;

export const getRecordValue: PathReader = (record, path) => readPath(record, path);

/** Observes a value of a record. Its updater is registered once for all records of a class. */
export function observeRecord(record: GameRecord, path: string): Agency | undefined {
  if (!register) return undefined;
  const existing = getObservedValues(record)[path];
  if (existing) return existing;
  const [field] = path.split(".");
  const type = Object.getPrototypeOf(record);
  if (!getObservedValues(type)[field]) {
    createAgency(type, field, undefined);
    register(record, field, (changed) => notifyObservers(changed, field));
  }
  return createAgency(record, path, readPath(record, path));
}

function notifyObservers(record: GameRecord, field: string) {
  for (const [path, agency] of Object.entries(getObservedValues(record))) {
    if (path !== field && !path.startsWith(`${field}.`)) continue;
    const current = readPath(record, path);
    // An object stays the same when something inside it changes, so always report it.
    if (current !== agency.value || typeof current === "object") updateValue(agency, path, current);
  }
}
