import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { outlined } from "#kit/text";
import { starMarks } from "./parts";

/** A mount on its tile, or the food for mounts. */
export default () =>
  node("mount_item", TILE_SIZE, [
    sprite("quality", "", TILE_SIZE),
    sprite("icon", "", { width: 78, height: 78, y: 4 }),
    sprite("type", "", { x: 36, y: 36, width: 40, height: 40 }),
    starMarks("stars", { y: -42, size: 20 }),
    nineSlice("countNd", "images/kit/level_tag", { y: -44, width: 84, height: 32 }, [
      label("count:lab", "", outlined(20), { width: 74, height: 26 }),
    ]),
    sprite("lock", "images/icon/lock", { width: 56, height: 56 }),
    node("btn", { ...TILE_SIZE, components: [pressable()] }),
  ]);
