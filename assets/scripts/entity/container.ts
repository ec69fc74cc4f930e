import { decode } from "@msgpack/msgpack";

export type Key = string | number;

/** A record's slots or a map's entries as they travel: a table from slot or key to value. */
export type Image = Record<Key, unknown>;

declare module "#scripts/protocol/message_fields" {
  interface Shapes {
    Image: Image;
  }
}

/** What an answer holds of a record or map: nothing, its image, or that as a document inside another one. */
export type SentImage = Image | Uint8Array | undefined;

/** Changed slots or keys, each with the value it held before its first change. */
export type Marks = Record<Key, unknown>;

/** Stands for marks on everything held: a login would spend longer on tables of marks than on reading. */
const ALL_NEW = Symbol("all new");

/** Without a prototype, so that no key finds anything but what was put under it. */
export function newTable(): Record<Key, unknown> {
  return Object.create(null);
}

/** Answers leave out what they have nothing for, and carry some images inside others as bytes. */
export function toImage(value: unknown): Image {
  const image = value instanceof Uint8Array && value.length > 0 ? decode(value) : value;
  return typeof image === "object" && image !== null ? (image as Image) : {};
}

/**
 * What records and maps have in common: a place in the tree, and marks on what changed since the last flush. A
 * change marks the whole path up to the root, so that a flush visits nothing else. Names begin with an
 * underscore because the fields of records live on the same objects.
 */
export abstract class Container {
  declare _parent: Container | undefined;
  declare _parent_key: Key | undefined;
  declare private _marks: Marks | typeof ALL_NEW | undefined;

  /** Assigns instead of initialising fields, here and in all that follow: it makes a login several times faster. */
  constructor() {
    this._parent = undefined;
    this._parent_key = undefined;
    this._marks = ALL_NEW;
  }

  /** The container itself: there are too many of them to give each a second object. */
  get _dirtys(): Pick<Container, "_parent" | "_parent_key" | "_dirty_mark"> {
    return this;
  }

  /** Deleting a key from this table keeps that change from the watchers. */
  get _dirty_mark(): Marks {
    if (this._marks === undefined) return newTable();
    if (this._marks === ALL_NEW) {
      const marks = newTable();
      for (const key of this._heldKeys()) marks[key] = this._atFirst(key);
      this._marks = marks;
    }
    return this._marks as Marks;
  }

  get _isClean() {
    return this._marks === undefined;
  }

  /** Reads an image or a delta and tells whether anything changed. The parents are left to the caller. */
  abstract _read(image: Image): boolean;
  abstract _write(): Image;
  abstract _isEmpty(): boolean;
  abstract _heldKeys(): Key[];
  abstract _at(key: Key): unknown;
  abstract _unset(key: Key): void;

  /** What stood under the key when the container was made. */
  protected _atFirst(_key: Key): unknown {
    return undefined;
  }

  protected _mark(key: Key, before: unknown) {
    if (this._marks === ALL_NEW) return;
    this._marks ??= newTable();
    if (!(key in this._marks)) this._marks[key] = before;
  }

  /** For a clean container that holds nothing. */
  protected _markAllToCome() {
    this._marks ??= ALL_NEW;
  }

  /** Goes all the way up even where a mark stands already: one further up may have been deleted. */
  protected _markParents() {
    let child: Container = this;
    while (child._parent) {
      child._parent._mark(child._parent_key as Key, child);
      child = child._parent;
    }
  }

  /** Whoever holds it first stays its parent: screens put records of the player into lists of their own. */
  protected _hold(child: unknown, key: Key) {
    if (!(child instanceof Container) || child._parent) return;
    child._parent = this;
    child._parent_key = key;
  }

  protected _release(child: unknown) {
    if (!(child instanceof Container) || child._parent !== this) return;
    child._parent = undefined;
    child._parent_key = undefined;
  }

  /** Tells whether there were any. */
  _forgetMarks() {
    const marks = this._marks;
    this._marks = undefined;
    if (marks === ALL_NEW) return !this._isEmpty();
    return marks !== undefined && Object.keys(marks).length > 0;
  }

  /** Hands over each change and forgets it first, so that what a visitor changes counts for the next time. */
  _takeChanges(visit: (key: Key, before: unknown, now: unknown) => void) {
    const marks = this._marks;
    this._marks = undefined;
    if (marks === undefined) return;
    if (marks === ALL_NEW) for (const key of this._heldKeys()) visit(key, this._atFirst(key), this._at(key));
    else for (const key of Object.keys(marks)) visit(key, marks[key], this._at(key));
  }
}
