import type { GameObject } from "./game_object";
import { REMOVED } from "./server_constants";
import { type Snapshot, TrackedObject } from "./tracked_object";

/** Returns a full snapshot for a reader that will then receive deltas. */
export function takeSnapshot(record: GameObject) {
  forgetChanges(record);
  return record.MsgWriteAll();
}

/**
 * Returns all changes since the last snapshot or delta; undefined if there are none. Doesn't notify watchers.
 */
export function takeDelta(container: TrackedObject): Snapshot | undefined {
  const delta: Snapshot = {};
  let changed = false;
  container._takeChanges((key, before, now) => {
    const change = changeOf(before, now);
    if (change === undefined) return;
    delta[key] = change;
    changed = true;
  });
  return changed ? delta : undefined;
}

function changeOf(before: unknown, now: unknown) {
  if (now === undefined) return before === undefined ? undefined : REMOVED;
  if (!(now instanceof TrackedObject)) return now;
  if (before === now) return takeDelta(now);
  const image = replacement(before, now);
  forgetChanges(now);
  return image;
}

/**
 * Returns the snapshot of a new entry, and marks everything that only the old one has as removed. Otherwise
 * readers would keep it, because they merge the snapshot into the old entry.
 */
function replacement(before: unknown, now: TrackedObject) {
  const image = now._write();
  if (!(before instanceof TrackedObject)) return image;
  const marks = before._dirty_mark;
  for (const key of [...before._heldKeys(), ...Object.keys(marks)]) {
    const sentValue = key in marks ? marks[key] : before._at(key);
    const value = now._at(key);
    if (sentValue === undefined) continue;
    if (value === undefined) image[key] = REMOVED;
    else if (value instanceof TrackedObject) image[key] = replacement(sentValue, value);
  }
  return image;
}

/** Clears all marks, as if the reader already knew the changes. */
export function forgetChanges(container: TrackedObject) {
  container._takeChanges((_key, _before, now) => {
    if (now instanceof TrackedObject) forgetChanges(now);
  });
}
