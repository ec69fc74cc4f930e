import type { GameObject } from "./game_object";
import { REMOVED } from "./server_constants";
import { type Snapshot, TrackedObject } from "./tracked_object";

/** Returns a full snapshot for a reader that will then receive deltas. */
export function takeSnapshot(record: GameObject) {
  clearChanges(record);
  return record.MsgWriteAll();
}

/**
 * Returns all changes since the last snapshot or delta; undefined if there are none. Doesn't notify watchers.
 */
export function takeDelta(container: TrackedObject): Snapshot | undefined {
  const delta: Snapshot = {};
  let hasChanged = false;
  container._takeChanges((key, before, now) => {
    const change = getChange(before, now);
    if (change === undefined) return;
    delta[key] = change;
    hasChanged = true;
  });
  return hasChanged ? delta : undefined;
}

function getChange(before: unknown, now: unknown) {
  if (now === undefined) return before === undefined ? undefined : REMOVED;
  if (!(now instanceof TrackedObject)) return now;
  if (before === now) return takeDelta(now);
  const snapshot = createReplacement(before, now);
  clearChanges(now);
  return snapshot;
}

/**
 * Returns the snapshot of an entry that replaces another one. Values that only the old entry had are marked
 * as removed. Otherwise readers would keep them, because they merge the snapshot into the old entry.
 */
function createReplacement(before: unknown, now: TrackedObject) {
  const snapshot = now._write();
  if (!(before instanceof TrackedObject)) return snapshot;
  const changedValues = before._dirty_mark;
  for (const key of [...before._getUsedKeys(), ...Object.keys(changedValues)]) {
    const sentValue = key in changedValues ? changedValues[key] : before._getValue(key);
    const value = now._getValue(key);
    if (sentValue === undefined) continue;
    if (value === undefined) snapshot[key] = REMOVED;
    else if (value instanceof TrackedObject) snapshot[key] = createReplacement(sentValue, value);
  }
  return snapshot;
}

/** Clears all marks, as if the reader already knew the changes. */
export function clearChanges(container: TrackedObject) {
  container._takeChanges((_key, _before, now) => {
    if (now instanceof TrackedObject) clearChanges(now);
  });
}
