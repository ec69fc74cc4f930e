/** 0: a single record or a map of plain values; 1: a map of records. Plain values have none. */
export type FieldKind = 0 | 1;

export interface FieldDeclaration {
  readonly _prop_name: string;
  readonly slot: number;
  readonly type: string;
  /** The record class of a nested record or of a map's elements. */
  readonly element: string | null;
  readonly kind: FieldKind | undefined;
  /** What the field reads as while it is not set. */
  readonly empty: 0 | "" | undefined;
}

// biome-ignore lint/suspicious/noExplicitAny: a watcher takes what its field holds
export type Watcher = (holder: any, key: any, before: any, now: any) => void;

/** What the records of one class share. */
export interface RecordClass {
  readonly name: string;
  readonly fields: FieldDeclaration[];
  /** True for the slots that hold a record or a map for the record's whole life. */
  readonly members: boolean[];
  readonly fieldWatchers: Map<string, readonly Watcher[]>;
  readonly slotWatchers: Map<number, readonly Watcher[]>;
}

const classes = new Map<string, RecordClass>();

/** Made on first demand: a watcher may ask for a class that nothing declares. */
export function recordClass(name: string): RecordClass {
  let found = classes.get(name);
  if (!found) {
    found = { name, fields: [], members: [], fieldWatchers: new Map(), slotWatchers: new Map() };
    classes.set(name, found);
  }
  return found;
}
