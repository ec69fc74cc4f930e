import { Container } from "./container";
import { GameObject } from "./game_object";
import type { RecordName } from "./record";
import type { Watcher } from "./record_class";
import { register_handler, unregister_handler } from "./watchers";

/** Follows one field of one record, where `register_handler` follows it in all records of the class. */
export function register_updater(
  record: GameObject,
  field: string,
  updater: (now: unknown, before: unknown) => void,
) {
  const watcher: Watcher = (changed, _key, before, now) => {
    if (changed === record) updater(now, before);
  };
  const className = record._class.name as RecordName;
  register_handler(className, field as never, watcher);
  return () => unregister_handler(className, field as never, watcher);
}

/** The value at a path of field names and map keys, such as "BagManager.11011002.Count". */
export function getGameObjectPropByStr(record: GameObject, path: string) {
  let held: unknown = record;
  for (const part of path.split(".")) {
    if (held instanceof GameObject) held = (held as unknown as Record<string, unknown>)[part];
    else held = held instanceof Container ? held._at(part) : undefined;
  }
  return held;
}
