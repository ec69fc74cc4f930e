import { GameMap, GameObjectMap } from "./game_map";
import type { GameObject } from "./game_object";
import type { RecordName } from "./record";
import { register_handler } from "./watchers";

/*
 * Functions that the framework's data binding needs to observe records:
 * `Obs.initGameObjectProto(getGameObjectPropByStr, register_updater)`.
 */

/** Follows a path of names joined by ".", starting at a record. In a map, a name is a key. */
export function getGameObjectPropByStr(record: object, path: string): unknown {
  let value: unknown = record;
  for (const name of path.split(".")) {
    if (value === undefined || value === null) return undefined;
    const holder = value as Record<string, unknown>;
    value = value instanceof GameMap || value instanceof GameObjectMap ? value.get(name) : holder[name];
  }
  return value;
}

/**
 * Calls the updater with each record of the same class in which the field, or anything in it, has changed.
 */
export function register_updater(record: object, field: string, updater: (changed: GameObject) => void) {
  const { _class } = record as GameObject;
  register_handler(_class.name as RecordName, field as never, (changed: GameObject) => updater(changed));
}
