import { encodeImage } from "#scripts/entity/image_codec";

/** Encodes a list as clients read it: a map from position to entry, starting with 1. */
export const listImage = (entries: readonly unknown[]) =>
  encodeImage(Object.fromEntries(entries.map((entry, index) => [index + 1, entry])));
