import { encodeImage } from "#scripts/entity/image_codec";

/** A list as clients read it: a table from place to entry, the first place being 1. */
export const listImage = (entries: readonly unknown[]) =>
  encodeImage(Object.fromEntries(entries.map((entry, index) => [index + 1, entry])));
