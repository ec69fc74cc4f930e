import { REMOVED } from "./server_constants";
import {
  type Key,
  newDictionary,
  type SentSnapshot,
  type Snapshot,
  TrackedObject,
  toSnapshot,
} from "./tracked_object";

/**
 * Uses a number as the key where possible, because numbers hash faster than strings and take no extra memory.
 */
function entryKey(key: Key): Key {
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
    return this._entries.get(entryKey(key));
  }

  /**
   * Returns the keys: integers first, in ascending order, even those too large for a plain object to sort.
   */
  keys() {
    return this._orderedKeys().map(String);
  }

  values() {
    return this._orderedKeys().map((key) => this._entries.get(key) as V);
  }

  /** Whether a value exists under any key, for example whether an item is equipped at any position. */
  has(value: V) {
    for (const entry of this._entries.values()) if (entry === value) return true;
    return false;
  }

  add(key: Key, value: V) {
    const before = this.get(key);
    if (before === value) return;
    this._put(entryKey(key), value, before);
    this._markParents();
  }

  remove(key: Key) {
    if (this._drop(entryKey(key))) this._markParents();
  }

  clear() {
    for (const key of this._heldKeys()) this.remove(key);
  }

  MsgReadFromBuffer(image: SentSnapshot, _whole = false) {
    if (this._read(toSnapshot(image))) this._markParents();
  }

  /** The entries as a plain object. */
  get __base_(): Record<Key, V> {
    const table = newDictionary();
    for (const key of this._orderedKeys()) table[key] = this._entries.get(key);
    return table as Record<Key, V>;
  }

  toJSON() {
    return this.__base_;
  }

  protected abstract _readEntry(key: Key, value: unknown): boolean;

  override _read(image: Snapshot) {
    let changed = false;
    for (const text of Object.keys(image)) {
      const key = entryKey(text);
      // Try the number first: in tables with thousands of IDs, this is much faster than the string.
      const value = image[key] ?? image[text];
      if (value === undefined) continue;
      if (value === REMOVED ? this._drop(key) : this._readEntry(key, value)) changed = true;
    }
    return changed;
  }

  override _isEmpty() {
    return this._entries.size === 0;
  }

  override _heldKeys() {
    return [...this._entries.keys()];
  }

  override _at(key: Key) {
    return this.get(key);
  }

  override _unset(key: Key) {
    this.remove(key);
  }

  protected _put(key: Key, value: V, before: V | undefined) {
    if (this._entries.size === 0) this._markAllAdded();
    if (before === undefined) this._order = undefined;
    else this._release(before);
    this._entries.set(key, value);
    this._hold(value, key);
    this._mark(key, before);
  }

  private _drop(key: Key) {
    const before = this._entries.get(key);
    if (!this._entries.delete(key)) return false;
    this._order = undefined;
    this._release(before);
    this._mark(key, before);
    return true;
  }

  private _orderedKeys() {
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
    this._put(key, value as V, before);
    return true;
  }

  override _write() {
    const image: Snapshot = {};
    for (const [key, value] of this._entries) image[key] = value;
    return image;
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
  open(key: Key, fields: Partial<E> = {}): E {
    const existing = this.get(key);
    if (existing) return existing;
    const made = Object.assign(new this._elementClass(), fields);
    this.add(key, made);
    return made;
  }

  protected override _readEntry(key: Key, value: unknown) {
    const current = this._entries.get(key);
    if (current) {
      if (!current._read(toSnapshot(value))) return false;
      this._mark(key, current);
      return true;
    }
    const element = new this._elementClass();
    element._read(toSnapshot(value));
    this._put(key, element, undefined);
    return true;
  }

  override _write() {
    const image: Snapshot = {};
    for (const [key, element] of this._entries) image[key] = element._write();
    return image;
  }
}
