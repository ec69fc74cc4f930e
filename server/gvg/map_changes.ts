import { takeDelta } from "#scripts/entity/delta";
import type { GVGMain } from "#scripts/entity/guild_war_records";
import type { Snapshot } from "#scripts/entity/tracked_object";

/** Slots of the map's snapshot that hold cities, players and guilds, by ID. */
const KEYED_SLOTS = [1, 2, 3];

const isSnapshot = (value: unknown): value is Snapshot =>
  typeof value === "object" && value !== null && !ArrayBuffer.isView(value);

/**
 * Returns what has changed on the map since the last call. Each changed city, player or guild is complete,
 * and also names what was removed from its lists, because clients merge it into their own copy.
 */
export function takeMapChanges(main: GVGMain): Snapshot | undefined {
  const delta = takeDelta(main);
  if (!delta) return undefined;
  const mapSnapshot = main.MsgWriteAll();
  const changedRecords: Snapshot = {};
  for (const slot of KEYED_SLOTS) {
    const changes = delta[slot];
    if (!isSnapshot(changes)) continue;
    const records = mapSnapshot[slot] as Snapshot;
    changedRecords[slot] = Object.fromEntries(
      Object.entries(changes).map(([id, change]) => [id, addRemovedEntries(records[id] as Snapshot, change)]),
    );
  }
  return changedRecords;
}

function addRemovedEntries(record: Snapshot, change: unknown): Snapshot {
  const lists = Object.entries(change as Snapshot).filter(([, value]) => isSnapshot(value));
  return {
    ...record,
    ...Object.fromEntries(
      lists.map(([slot, value]) => [slot, { ...(value as Snapshot), ...((record[slot] ?? {}) as Snapshot) }]),
    ),
  };
}
