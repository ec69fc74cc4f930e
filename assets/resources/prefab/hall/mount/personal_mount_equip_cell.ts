import { node, part } from "#kit/build";
import { TILE_WIDTH } from "#kit/items";

export const CELL_GAP = 10;

export default () =>
  node("personal_mount_equip_cell", {
    width: 5 * TILE_WIDTH + 4 * CELL_GAP,
    height: TILE_WIDTH + 64,
    components: [part("Layout", { type: "row", spacing: CELL_GAP, alignX: "left", alignY: "top" })],
  });
