/**
 * 0: a single record or a map of plain values. 1: a map of records or of maps. Undefined for plain values.
 */
export type FieldKind = 0 | 1;

export interface FieldDeclaration {
  readonly _prop_name: string;
  readonly slot: number;
  readonly type: string;
  /** Record class of a nested record, or of a map's elements; null for all other fields. */
  readonly element: string | null;
  readonly kind: FieldKind | undefined;
  /** Value of the field while it isn't set. */
  readonly empty: 0 | "" | undefined;
}

// biome-ignore lint/suspicious/noExplicitAny: watchers get a value of their field's type
export type Watcher = (holder: any, key: any, before: any, now: any) => void;

/** Data shared by all records of a class. */
export interface RecordClass {
  readonly name: string;
  readonly fields: FieldDeclaration[];
  /** True for slots with a nested record or map. Snapshots are read into it instead of replacing it. */
  readonly members: boolean[];
  readonly fieldWatchers: Map<string, readonly Watcher[]>;
  readonly slotWatchers: Map<number, readonly Watcher[]>;
}

const classes = new Map<string, RecordClass>();

/** Returns a class by name. The first call creates it without fields, which `registerProp` then adds. */
export function getRecordClass(name: string): RecordClass {
  let found = classes.get(name);
  if (!found) {
    found = { name, fields: [], members: [], fieldWatchers: new Map(), slotWatchers: new Map() };
    classes.set(name, found);
  }
  return found;
}
