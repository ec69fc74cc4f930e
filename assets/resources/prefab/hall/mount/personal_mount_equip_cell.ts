import { node, part } from "#kit/build";
import { TILE_SIZE } from "#kit/items";

export const CELL_GAP = 10;

export default () =>
  node("personal_mount_equip_cell", {
    width: 5 * TILE_SIZE + 4 * CELL_GAP,
    height: TILE_SIZE + 64,
    components: [part("Layout", { type: "row", spacing: CELL_GAP, alignX: "left", alignY: "top" })],
  });
