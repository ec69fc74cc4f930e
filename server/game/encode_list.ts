import { encodeSnapshot } from "#scripts/entity/snapshot_codec";

/** Encodes a list as clients read it: a map from position to entry, starting with 1. */
export const encodeList = (entries: readonly unknown[]) =>
  encodeSnapshot(Object.fromEntries(entries.map((entry, index) => [index + 1, entry])));
