import { GameObject } from "./game_object";
import { TrackedObject, toSnapshot } from "./tracked_object";

/**
 * Removes the map entries and plain values that are missing in a full snapshot, and marks them, so that
 * watchers are notified. All other records and maps stay the same objects, with anything attached to them at
 * run time. Read the snapshot afterwards.
 */
export function pruneTo(target: TrackedObject, snapshot: unknown) {
  const sentSnapshot = toSnapshot(snapshot);
  for (const key of target._getUsedKeys()) {
    const value = target._getValue(key);
    const isPermanent = target instanceof GameObject && target._class.members[Number(key)];
    if (value instanceof TrackedObject && (isPermanent || sentSnapshot[key]))
      pruneTo(value, sentSnapshot[key]);
    else if (sentSnapshot[key] === undefined || sentSnapshot[key] === null) target._unset(key);
  }
}
