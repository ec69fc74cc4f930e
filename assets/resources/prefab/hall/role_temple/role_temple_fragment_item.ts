import { label, node, sliced, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE } from "#kit/items";
import { outlined } from "#kit/text";

const SIZE = { width: TILE, height: TILE };

export default () =>
  node("role_temple_fragment_item", SIZE, [
    sprite("quality:spr", "images/item/quality_6", SIZE),
    sprite("icon:spr", "", { width: 74, height: 74, y: 3 }),
    sliced("mask", "images/kit/dark", { width: TILE - 8, height: TILE - 8, active: false }, [
      sprite("tick", "images/icon/check", { width: 58, height: 58, y: 8 }),
    ]),
    label("count:lab", "", outlined(21), { x: 2, y: -37, width: 96, height: 28, align: "right" }),
    node("select:but", { ...SIZE, components: [pressable()] }),
  ]);
