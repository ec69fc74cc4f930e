import { label, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";

const tileSize = { width: TILE_SIZE, height: TILE_SIZE };

export default () =>
  node("gift_common_item", tileSize, [
    sprite("quality", "images/item/quality_1", { ...tileSize, components: [pressable()] }),
    sprite("icon", "", { width: 74, height: 74, y: 3 }),
    sprite("item_type", "", { x: -36, y: -34, width: 42, height: 42, opacity: 0 }),
    label("num", "", "brightSmall", { x: 2, y: -37, width: 96, height: 28, align: "right" }),
  ]);
