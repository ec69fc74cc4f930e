import { Container, type Image } from "./container";
import type { GameObject } from "./game_object";
import { REMOVED } from "./wire_rules";

/** The whole image, for a reader that will be kept current by deltas. */
export function takeImage(record: GameObject) {
  forgetChanges(record);
  return record.MsgWriteAll();
}

/** What changed since the last image or delta was taken, or nothing. No watcher hears of these changes. */
export function takeDelta(container: Container): Image | undefined {
  const delta: Image = {};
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
  if (!(now instanceof Container)) return now;
  if (before === now) return takeDelta(now);
  const image = replacement(before, now);
  forgetChanges(now);
  return image;
}

/**
 * A reader puts the image of an entry into the one that it holds, so whatever that one has and the new one
 * lacks must be named as removed.
 */
function replacement(before: unknown, now: Container) {
  const image = now._write();
  if (!(before instanceof Container)) return image;
  const marks = before._dirty_mark;
  for (const key of [...before._heldKeys(), ...Object.keys(marks)]) {
    const known = key in marks ? marks[key] : before._at(key);
    const value = now._at(key);
    if (known === undefined) continue;
    if (value === undefined) image[key] = REMOVED;
    else if (value instanceof Container) image[key] = replacement(known, value);
  }
  return image;
}

/** All that has changed is known already, as after it was read. */
export function forgetChanges(container: Container) {
  container._takeChanges((_key, _before, now) => {
    if (now instanceof Container) forgetChanges(now);
  });
}
