import { reportError } from "#engine/scheduler";
import type { GameMap, GameObjectMap } from "./game_map";
import { GameObject } from "./game_object";
import type { RecordName, RecordOf } from "./record";
import { getRecordClass, type Watcher } from "./record_class";
import { type Key, TrackedObject } from "./tracked_object";

/** Type of the value passed to a watcher: an entry for a map, otherwise the field's value. */
type Watched<Held> =
  Held extends GameObjectMap<infer E> ? E | undefined : Held extends GameMap<infer V> ? V | undefined : Held;

type FieldWatcher<N, F> = (
  record: RecordOf<N>,
  key: Key,
  before: F extends keyof RecordOf<N> ? Watched<RecordOf<N>[F]> : unknown,
  now: F extends keyof RecordOf<N> ? Watched<RecordOf<N>[F]> : unknown,
) => void;

type FieldOf<N> = Exclude<keyof RecordOf<N>, keyof GameObject> & string;

const NO_WATCHERS: readonly Watcher[] = [];

/**
 * Calls the watcher in every flush in which the field has changed, in any record of the class. For a map, it
 * is called once per changed entry, for a nested record once for all changes in it.
 */
export function register_handler<N extends RecordName, F extends FieldOf<N>>(
  className: N,
  field: F,
  watcher: FieldWatcher<N, F>,
) {
  const { fieldWatchers } = getRecordClass(className);
  fieldWatchers.set(field, [...(fieldWatchers.get(field) ?? NO_WATCHERS), watcher]);
}

export function unregister_handler<N extends RecordName, F extends FieldOf<N>>(
  className: N,
  field: F,
  watcher: FieldWatcher<N, F>,
) {
  const { fieldWatchers } = getRecordClass(className);
  const remaining = fieldWatchers.get(field)?.filter((other) => other !== watcher) ?? NO_WATCHERS;
  if (remaining.length > 0) fieldWatchers.set(field, remaining);
  else fieldWatchers.delete(field);
}

/** Calls the watcher with the map in this slot for each changed entry. Removed entries are undefined. */
export function register_map_hander(className: RecordName, slot: number, watcher: Watcher) {
  const { slotWatchers } = getRecordClass(className);
  slotWatchers.set(slot, [...(slotWatchers.get(slot) ?? NO_WATCHERS), watcher]);
}

function notifyWatchers(
  watchers: readonly Watcher[] | undefined,
  holder: unknown,
  key: Key,
  before: unknown,
  now: unknown,
) {
  for (const watcher of watchers ?? NO_WATCHERS) {
    try {
      watcher(holder, key, before, now);
    } catch (error) {
      // The marks are already cleared, so an error must not keep the other watchers from being notified.
      reportError(error);
    }
  }
}

/** Reports all changes below the record or map to the watchers, each once. */
export function handleDirtys(container: TrackedObject | null | undefined) {
  if (container) flush(container);
}

/** Reports the changes in a record or map. Returns whether there were any. */
function flush(container: TrackedObject) {
  if (container._isClean) return false;
  return container instanceof GameObject ? flushRecord(container) : flushMap(container);
}

function flushRecord(record: GameObject) {
  const { fields, members, fieldWatchers, slotWatchers } = record._class;
  if (members.length + fieldWatchers.size + slotWatchers.size === 0) return record._clearMarks();
  let hasChanges = false;
  record._takeChanges((key, before, now) => {
    const slot = Number(key);
    if (members[slot] && now instanceof TrackedObject) {
      if (!flush(now) && before === now) return;
      hasChanges = true;
      // Skip maps, which notify the field's watchers themselves, entry by entry.
      if (!(now instanceof GameObject)) return;
    }
    hasChanges = true;
    const field = fields[slot];
    if (!field) return;
    const old = before ?? field.empty;
    const value = now ?? field.empty;
    notifyWatchers(slotWatchers.get(slot), record, slot, old, value);
    notifyWatchers(fieldWatchers.get(field._prop_name), record, slot, old, value);
  });
  return hasChanges;
}

function flushMap(map: TrackedObject) {
  const holder = map._parent instanceof GameObject ? map._parent : undefined;
  const slot = Number(map._parent_key);
  const slotWatchers = holder?._class.slotWatchers.get(slot);
  const field = holder?._class.fields[slot];
  const fieldWatchers = field && holder?._class.fieldWatchers.get(field._prop_name);
  let hasChanges = false;
  map._takeChanges((key, before, now) => {
    const hasInnerChanges = now instanceof TrackedObject && flush(now);
    // Skip an entry that was already reported, or that was added and removed between two flushes.
    if (before === now && !hasInnerChanges && (now === undefined || now instanceof TrackedObject)) return;
    hasChanges = true;
    // Notify the map's own watchers first, because the others rely on what they prepare.
    notifyWatchers(slotWatchers, map, `${key}`, before, now);
    notifyWatchers(fieldWatchers, holder, `${key}`, before, now);
  });
  return hasChanges;
}
