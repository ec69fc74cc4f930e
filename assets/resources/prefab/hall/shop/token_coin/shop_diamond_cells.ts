import { Prefab } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner } from "#kit/panels";
import { ROW_WIDTH } from "../cards";

const WIDTH = 224;
/** The heap of gems on a pack. The larger the pack, the more of them are visible. */
const GEM_HEAP = [
  { x: 0, y: 0, width: 92 },
  { x: -46, y: -14, width: 70 },
  { x: 46, y: -14, width: 70 },
  { x: -22, y: -30, width: 62 },
  { x: 24, y: -30, width: 62 },
  { x: 0, y: 36, width: 58 },
];

const item = card("shop_diamond_item", { width: WIDTH, height: 344 }, [
  label("name:lab", "", "strong", { top: 16, width: WIDTH - 28, height: 34 }),
  sprite("rays", "images/kit/rays", { y: 50, width: 170, height: 170, opacity: 140 }),
  node(
    "picture",
    { y: 54, width: 180, height: 120 },
    GEM_HEAP.map((gem, index) =>
      sprite(`gem${index + 1}`, "images/item/item_11011001", { ...gem, height: gem.width }),
    ),
  ),
  label("amount:lab", "", "bright", { y: -14, width: WIDTH - 28, height: 36 }),
  inner("bonus", { tone: "leaf", y: -56, width: WIDTH - 36, height: 50 }, [
    label("count:lab", "", "gain", { width: WIDTH - 60, height: 46, lineHeight: 23 }),
  ]),
  button("buy:but", "orange", "$0.99", { bottom: 14, width: WIDTH - 32, height: 76, size: 30 }),
]);

export default () =>
  node("shop_diamond_cells", {
    width: ROW_WIDTH,
    height: 700,
    components: [
      part("shop_diamond_cells", { itemPre: new Prefab(item) }),
      part("Layout", { type: "row", spacing: [8, 12], wraps: true }),
    ],
  });
