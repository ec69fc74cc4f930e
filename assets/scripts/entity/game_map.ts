import { REMOVED } from "./server_constants";
import {
  createDictionary,
  type Key,
  type SentSnapshot,
  type Snapshot,
  TrackedObject,
  toSnapshot,
} from "./tracked_object";

/**
 * Uses a number as the key where possible, because numbers hash faster than strings and take no extra memory.
 */
function toEntryKey(key: Key): Key {
  const number = Number(key);
  return Number.isSafeInteger(number) && key !== "" ? number : `${key}`;
}

/** Entries by key. An integer and its decimal string are the same key. */
abstract class KeyedMap<V> extends TrackedObject {
  declare protected readonly _entries: Map<Key, V>;
  declare private _order: Key[] | undefined;

  constructor() {
    super();
    this._entries = new Map();
    this._order = undefined;
  }

  get size() {
    return this._entries.size;
  }

  get(key: Key) {
    return this._entries.get(toEntryKey(key));
  }

  /**
   * Returns the keys: integers first, in ascending order, even those too large for a plain object to sort.
   */
  keys() {
    return this._getOrderedKeys().map(String);
  }

  values() {
    return this._getOrderedKeys().map((key) => this._entries.get(key) as V);
  }

  /** Whether a value exists under any key, for example whether an item is equipped at any position. */
  has(value: V) {
    for (const entry of this._entries.values()) if (entry === value) return true;
    return false;
  }

  add(key: Key, value: V) {
    const before = this.get(key);
    if (before === value) return;
    this._setEntry(toEntryKey(key), value, before);
    this._markParents();
  }

  remove(key: Key) {
    if (this._deleteEntry(toEntryKey(key))) this._markParents();
  }

  clear() {
    for (const key of this._getUsedKeys()) this.remove(key);
  }

  MsgReadFromBuffer(sent: SentSnapshot, _isFullSnapshot = false) {
    if (this._read(toSnapshot(sent))) this._markParents();
  }

  /** The entries as a plain object. */
  get __base_(): Record<Key, V> {
    const entries = createDictionary();
    for (const key of this._getOrderedKeys()) entries[key] = this._entries.get(key);
    return entries as Record<Key, V>;
  }

  toJSON() {
    return this.__base_;
  }

  protected abstract _readEntry(key: Key, value: unknown): boolean;

  override _read(snapshot: Snapshot) {
    let hasChanged = false;
    for (const text of Object.keys(snapshot)) {
      const key = toEntryKey(text);
      // Try the number first: in tables with thousands of IDs, this is much faster than the string.
      const value = snapshot[key] ?? snapshot[text];
      if (value === undefined) continue;
      if (value === REMOVED ? this._deleteEntry(key) : this._readEntry(key, value)) hasChanged = true;
    }
    return hasChanged;
  }

  override _isEmpty() {
    return this._entries.size === 0;
  }

  override _getUsedKeys() {
    return [...this._entries.keys()];
  }

  override _getValue(key: Key) {
    return this.get(key);
  }

  override _unset(key: Key) {
    this.remove(key);
  }

  protected _setEntry(key: Key, value: V, before: V | undefined) {
    if (this._entries.size === 0) this._markAllAdded();
    if (before === undefined) this._order = undefined;
    else this._detachChild(before);
    this._entries.set(key, value);
    this._attachChild(value, key);
    this._markChanged(key, before);
  }

  private _deleteEntry(key: Key) {
    const before = this._entries.get(key);
    if (!this._entries.delete(key)) return false;
    this._order = undefined;
    this._detachChild(before);
    this._markChanged(key, before);
    return true;
  }

  private _getOrderedKeys() {
    if (!this._order) {
      const keys = [...this._entries.keys()];
      const numbers = keys.filter((key) => typeof key === "number").sort((a, b) => a - b);
      this._order = [...numbers, ...keys.filter((key) => typeof key === "string")];
    }
    return this._order;
  }
}

/** Plain values by key. */
export class GameMap<V = number> extends KeyedMap<V> {
  protected override _readEntry(key: Key, value: unknown) {
    const before = this._entries.get(key);
    if (value === before) return false;
    this._setEntry(key, value as V, before);
    return true;
  }

  override _write() {
    const snapshot: Snapshot = {};
    for (const [key, value] of this._entries) snapshot[key] = value;
    return snapshot;
  }
}

/** Records of one class by key. */
export class GameObjectMap<E extends TrackedObject> extends KeyedMap<E> {
  declare private readonly _elementClass: new () => E;

  constructor(elementClass: new () => E) {
    super();
    this._elementClass = elementClass;
  }

  /** Returns the entry of a key. Creates it with these fields if it is missing. */
  getOrCreate(key: Key, fields: Partial<E> = {}): E {
    const existing = this.get(key);
    if (existing) return existing;
    const created = Object.assign(new this._elementClass(), fields);
    this.add(key, created);
    return created;
  }

  protected override _readEntry(key: Key, value: unknown) {
    const current = this._entries.get(key);
    if (current) {
      if (!current._read(toSnapshot(value))) return false;
      this._markChanged(key, current);
      return true;
    }
    const element = new this._elementClass();
    element._read(toSnapshot(value));
    this._setEntry(key, element, undefined);
    return true;
  }

  override _write() {
    const snapshot: Snapshot = {};
    for (const [key, element] of this._entries) snapshot[key] = element._write();
    return snapshot;
  }
}
