import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { badge, card } from "#kit/panels";

const CARD_SIZE = { width: 206, height: 180 };
const TARGET_SIZE = { width: 132, height: 44 };

export default () =>
  card("token_cell", CARD_SIZE, [
    node("reward:but", { top: 12, ...TILE_SIZE, components: [pressable()] }, [
      sprite("quality:spr", "", TILE_SIZE),
      sprite("icon:spr", "", { y: 3, width: 78, height: 78 }),
      label("count:lab", "", "brightTiny", { x: -4, y: -38, width: 90, height: 26, align: "right" }),
      nineSlice("mask", "images/kit/dark", { ...TILE_SIZE, opacity: 110 }),
      sprite("received", "images/kit/check", { width: 66, height: 66 }),
      badge("redpoint", { x: 48, y: 48, width: 38, height: 38 }),
    ]),
    sprite("coin", "images/item/item_11011007", { x: -46, bottom: 10, width: 42, height: 42 }),
    label("target:lab", "", "strong", { x: 22, bottom: 8, ...TARGET_SIZE, width: 88, align: "left" }),
  ]);
