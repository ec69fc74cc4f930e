import { encodeSnapshot } from "#scripts/entity/snapshot_codec";

/** Encodes a list in the form that clients read: a map from 1-based position to entry. */
export const encodeList = (entries: readonly unknown[]) =>
  encodeSnapshot(Object.fromEntries(entries.map((entry, index) => [index + 1, entry])));
