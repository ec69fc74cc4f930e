import type { NodeData } from "#engine/prefab";
import { nineSlice, node, sprite } from "#kit/build";

const SIZE = { width: 104, height: 104 };

/** A gloop's image, with its quality in the corner. */
export const gloopTile = (name: string, extraNodes: NodeData[] = []) =>
  node(name, SIZE, [
    nineSlice("slot", "images/kit/slot", SIZE),
    sprite("icon", "", { width: 84, height: 84 }),
    sprite("quality", "", { x: -28, y: 38, scale: 0.6 }),
    ...extraNodes,
  ]);

export default () => gloopTile("personal_role_handbook_overview_item");
