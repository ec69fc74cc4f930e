import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE, TILE_WIDTH } from "#kit/items";
import { outlined } from "#kit/text";

export default () =>
  node("role_temple_fragment_item", TILE_SIZE, [
    sprite("quality:spr", "images/item/quality_6", TILE_SIZE),
    sprite("icon:spr", "", { width: 74, height: 74, y: 3 }),
    nineSlice("mask", "images/kit/dark", { width: TILE_WIDTH - 8, height: TILE_WIDTH - 8, active: false }, [
      sprite("tick", "images/icon/check", { width: 58, height: 58, y: 8 }),
    ]),
    label("count:lab", "", outlined(21), { x: 2, y: -37, width: 96, height: 28, align: "right" }),
    node("select:but", { ...TILE_SIZE, components: [pressable()] }),
  ]);
