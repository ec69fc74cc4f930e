import { type FieldDeclaration, getRecordClass, type RecordClass } from "./record_class";
import { REMOVED } from "./server_constants";
import { type Key, type SentSnapshot, type Snapshot, TrackedObject, toSnapshot } from "./tracked_object";

/** Base class of all records. Fields are numbered slots, which snapshots refer to by number. */
export class GameObject extends TrackedObject {
  declare readonly _class: RecordClass;
  declare readonly _slots: unknown[];

  constructor(className: string) {
    super();
    this._class = getRecordClass(className);
    // Fill the array, so that it can hold any type from the start. Otherwise the JavaScript engine would copy
    // it for the first fraction, and again for the first string.
    this._slots = new Array(this._class.fields.length).fill(undefined);
  }

  /**
   * Adds a nested record or map. Only for constructors. Snapshots are read into this member instead of
   * replacing it, even if the field was declared with a plain type.
   */
  addObjectMember(slot: number, member: TrackedObject) {
    this._class.members[slot] = true;
    this._slots[slot] = member;
    this._attachChild(member, slot);
  }

  /**
   * Merges full snapshots and deltas alike: missing fields keep their values, because some senders mark a
   * partial state as full. Use `pruneTo` where a snapshot really is complete.
   */
  MsgReadFromBuffer(sent: SentSnapshot, isFullSnapshot = false) {
    const snapshot = toSnapshot(sent);
    const hasMarks = !isFullSnapshot && this._markAllIn(snapshot);
    if (this._read(snapshot) || hasMarks) this._markParents();
  }

  /**
   * Marks every plain value in a delta, even unchanged ones, because watchers have to be notified of these
   * too.
   */
  private _markAllIn(delta: Snapshot) {
    const slots = Object.keys(delta).filter((slot) => !this._class.members[Number(slot)]);
    for (const slot of slots) this._markChanged(slot, this._slots[Number(slot)]);
    return slots.length > 0;
  }

  MsgWriteAll(_?: null): Snapshot {
    return this._write();
  }

  /** Fields by name, for logs. Leaves out the parents, which would include the whole player. */
  toJSON(): object {
    return Object.fromEntries(this._class.fields.map((field) => [field._prop_name, this._slots[field.slot]]));
  }

  _set(slot: number, value: unknown) {
    const before = this._slots[slot];
    if (before === value) return;
    this._slots[slot] = value;
    if (this._class.members[slot]) {
      this._detachChild(before);
      this._attachChild(value, slot);
    }
    this._markChanged(slot, before);
    this._markParents();
  }

  override _read(snapshot: Snapshot) {
    const slots = this._slots;
    const { members } = this._class;
    let hasChanged = false;
    for (let slot = 0; slot < slots.length; slot++) {
      const value = snapshot[slot];
      if (value === undefined) continue;
      const current = slots[slot];
      if (members[slot] && current instanceof TrackedObject) {
        if (value === REMOVED || !current._read(toSnapshot(value))) continue;
      } else {
        const next = value === REMOVED ? undefined : value;
        if (next === current) continue;
        slots[slot] = next;
      }
      this._markChanged(slot, current);
      hasChanged = true;
    }
    return hasChanged;
  }

  override _write() {
    const snapshot: Snapshot = {};
    for (const slot of this._getUsedKeys()) {
      const value = this._slots[slot];
      if (!(value instanceof TrackedObject)) snapshot[slot] = value;
      else if (!value._isEmpty()) snapshot[slot] = value._write();
    }
    return snapshot;
  }

  override _isEmpty() {
    return this._slots.every(
      (value) => value == null || (value instanceof TrackedObject && value._isEmpty()),
    );
  }

  override _getUsedKeys() {
    const usedSlots: number[] = [];
    for (let slot = 0; slot < this._slots.length; slot++) if (this._slots[slot] != null) usedSlots.push(slot);
    return usedSlots;
  }

  override _getValue(slot: Key) {
    return this._slots[Number(slot)];
  }

  override _unset(slot: Key) {
    this._set(Number(slot), undefined);
  }

  protected override _getInitialValue(slot: Key) {
    return this._class.members[Number(slot)] ? this._getValue(slot) : undefined;
  }
}

/** Returns the value of a slot. Unset numbers are 0 and unset strings "", so that callers needn't check. */
export function meta_get(record: GameObject, slot: number) {
  return record._slots[slot] ?? record._class.fields[slot]?.empty;
}

export function meta_set(record: GameObject, slot: number, value: unknown) {
  record._set(slot, value);
}

/**
 * Returns the declaration of the field that contains a nested record or map. Pass its `_parent` and
 * `_parent_key`.
 */
export function getGameObjectProp(
  record: TrackedObject | undefined,
  slot: Key | undefined,
): FieldDeclaration | undefined {
  return record instanceof GameObject ? record._class.fields[Number(slot)] : undefined;
}
