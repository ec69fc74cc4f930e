import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, sprite } from "./build";
import { pressable } from "./buttons";
import { outlined } from "./text";

/** Width and height of an item's tile. */
export const TILE_WIDTH = 112;
export const TILE_SIZE = { width: TILE_WIDTH, height: TILE_WIDTH };

/**
 * An item on its tile, for "reward_item" to fill. Scale it for another size. `extra` nodes lie over the
 * image.
 */
export function itemCell(name: string, options: NodeOptions = {}, extra: NodeData[] = []): NodeData {
  return node(name, { ...TILE_SIZE, ...options }, [
    sprite("quality", "images/item/quality_1", TILE_SIZE),
    sprite("icon", "", { width: 74, height: 74, y: 3 }),
    sprite("quality_role", "", { x: -22, y: -36, width: 62, height: 37, active: false }),
    ...extra,
    nineSlice("level_tag", "images/kit/level_tag", { x: 30, y: 42, width: 52, height: 32, active: false }),
    label("level", "", outlined(19), { x: 30, y: 43, width: 44, height: 26 }),
    label("count", "", outlined(21), { x: 2, y: -37, width: 96, height: 28, align: "right" }),
    nineSlice(
      "received",
      "images/kit/dark",
      { width: TILE_WIDTH - 8, height: TILE_WIDTH - 8, active: false },
      [sprite("tick", "images/icon/check", { width: 66, height: 66 })],
    ),
    node("btn", { ...TILE_SIZE, components: [pressable()] }),
  ]);
}
