import { node, part } from "#kit/build";
import { TILE_WIDTH } from "#kit/items";

const ITEMS_PER_ROW = 4;
const GAP = 24;
const SIZE = { width: ITEMS_PER_ROW * (TILE_WIDTH + GAP) - GAP, height: TILE_WIDTH };

/** A row of fragments, aligned left, so that the last row begins like all others. */
export default () =>
  node("role_temple_fragment_cell", SIZE, [
    node("content", {
      ...SIZE,
      components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
    }),
  ]);
