import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";

export default () =>
  node("gift_common_item", TILE_SIZE, [
    sprite("quality", "images/item/quality_1", { ...TILE_SIZE, components: [pressable()] }),
    sprite("icon", "", { width: 74, height: 74, y: 3 }),
    sprite("item_type", "", { x: -36, y: -34, width: 42, height: 42, opacity: 0 }),
    label("num", "", "brightSmall", { x: 2, y: -37, width: 96, height: 28, align: "right" }),
  ]);
