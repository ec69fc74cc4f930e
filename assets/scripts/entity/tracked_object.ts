import { decode } from "@msgpack/msgpack";

export type Key = string | number;

/** Snapshot or delta of a record or map: values by slot or key. */
export type Snapshot = Record<Key, unknown>;

declare module "#scripts/protocol/message_fields" {
  interface FieldTypes {
    Image: Snapshot;
  }
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    Snapshot: Snapshot;
  }
}

/** A record or map in a response: a snapshot, an encoded snapshot, or undefined. */
export type SentSnapshot = Snapshot | Uint8Array | undefined;

/** Changed slots or keys, each with its value before the first change. */
export type Changes = Record<Key, unknown>;

/**
 * Marks everything as changed. At login, building tables of marks would take longer than reading the data.
 */
const ALL_CHANGED = Symbol("all new");

/** Creates an object without a prototype, so that lookups only find its own keys. */
export function createDictionary(): Record<Key, unknown> {
  return Object.create(null);
}

/** Decodes a snapshot. Responses leave out empty ones and contain some as bytes. */
export function toSnapshot(value: unknown): Snapshot {
  const snapshot = value instanceof Uint8Array && value.length > 0 ? decode(value) : value;
  return typeof snapshot === "object" && snapshot !== null ? (snapshot as Snapshot) : {};
}

/**
 * Base class of records and maps: a place in the tree, and marks on what has changed since the last flush. A
 * change marks the whole path up to the root, so that a flush only visits changed parts. Names begin with an
 * underscore because the same objects have the records' fields.
 */
export abstract class TrackedObject {
  declare _parent: TrackedObject | undefined;
  declare _parent_key: Key | undefined;
  declare private _marks: Changes | typeof ALL_CHANGED | undefined;

  /**
   * Assigns the fields here instead of initializing them in the class body, as do all subclasses. This makes
   * a login several times faster.
   */
  constructor() {
    this._parent = undefined;
    this._parent_key = undefined;
    this._marks = ALL_CHANGED;
  }

  /**
   * This container, which keeps its own marks. A second object for each of the many containers would take too
   * much memory.
   */
  get _dirtys(): Pick<TrackedObject, "_parent" | "_parent_key" | "_dirty_mark"> {
    return this;
  }

  /**
   * Changed slots or keys, each with its value before the first change. Deleting a key hides its change from
   * the watchers.
   */
  get _dirty_mark(): Changes {
    if (this._marks === undefined) return createDictionary();
    if (this._marks === ALL_CHANGED) {
      const marks = createDictionary();
      for (const key of this._getUsedKeys()) marks[key] = this._getInitialValue(key);
      this._marks = marks;
    }
    return this._marks as Changes;
  }

  get _isClean() {
    return this._marks === undefined;
  }

  /**
   * Reads a snapshot or a delta. Returns whether anything has changed. The caller has to mark the parents.
   */
  abstract _read(snapshot: Snapshot): boolean;
  abstract _write(): Snapshot;
  abstract _isEmpty(): boolean;
  abstract _getUsedKeys(): Key[];
  abstract _getValue(key: Key): unknown;
  abstract _unset(key: Key): void;

  /** Returns the value that the key had when the container was created. */
  protected _getInitialValue(_key: Key): unknown {
    return undefined;
  }

  protected _markChanged(key: Key, before: unknown) {
    if (this._marks === ALL_CHANGED) return;
    this._marks ??= createDictionary();
    if (!(key in this._marks)) this._marks[key] = before;
  }

  /** Marks everything that is added later. Only for a clean, empty container. */
  protected _markAllAdded() {
    this._marks ??= ALL_CHANGED;
  }

  /**
   * Marks the path up to the root. Doesn't stop at existing marks, because one further up may have been
   * deleted.
   */
  protected _markParents() {
    let child: TrackedObject = this;
    while (child._parent) {
      child._parent._markChanged(child._parent_key as Key, child);
      child = child._parent;
    }
  }

  /**
   * Stores the parent of a new child. The first holder remains the parent, because screens put the player's
   * records into their own lists.
   */
  protected _attachChild(child: unknown, key: Key) {
    if (!(child instanceof TrackedObject) || child._parent) return;
    child._parent = this;
    child._parent_key = key;
  }

  protected _detachChild(child: unknown) {
    if (!(child instanceof TrackedObject) || child._parent !== this) return;
    child._parent = undefined;
    child._parent_key = undefined;
  }

  /** Clears the marks. Returns whether there were any. */
  _clearMarks() {
    const marks = this._marks;
    this._marks = undefined;
    if (marks === ALL_CHANGED) return !this._isEmpty();
    return marks !== undefined && Object.keys(marks).length > 0;
  }

  /**
   * Passes on each change. Clears the marks first, so that changes made by `visit` count for the next time.
   */
  _takeChanges(visit: (key: Key, before: unknown, now: unknown) => void) {
    const marks = this._marks;
    this._marks = undefined;
    if (marks === undefined) return;
    if (marks === ALL_CHANGED)
      for (const key of this._getUsedKeys()) visit(key, this._getInitialValue(key), this._getValue(key));
    else for (const key of Object.keys(marks)) visit(key, marks[key], this._getValue(key));
  }
}
