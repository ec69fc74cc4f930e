import { node, part } from "#kit/build";
import { TILE_SIZE } from "#kit/items";

export const GAP = 10;

export default () =>
  node("personal_mount_equip_cell", {
    width: 5 * TILE_SIZE + 4 * GAP,
    height: TILE_SIZE + 64,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left", alignY: "top" })],
  });
