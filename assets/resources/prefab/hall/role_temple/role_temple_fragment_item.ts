import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { outlined } from "#kit/text";

const SIZE = { width: TILE_SIZE, height: TILE_SIZE };

export default () =>
  node("role_temple_fragment_item", SIZE, [
    sprite("quality:spr", "images/item/quality_6", SIZE),
    sprite("icon:spr", "", { width: 74, height: 74, y: 3 }),
    nineSlice("mask", "images/kit/dark", { width: TILE_SIZE - 8, height: TILE_SIZE - 8, active: false }, [
      sprite("tick", "images/icon/check", { width: 58, height: 58, y: 8 }),
    ]),
    label("count:lab", "", outlined(21), { x: 2, y: -37, width: 96, height: 28, align: "right" }),
    node("select:but", { ...SIZE, components: [pressable()] }),
  ]);
