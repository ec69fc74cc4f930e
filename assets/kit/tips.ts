import type { NodeData } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "./build";
import { button } from "./buttons";

const WIDTH = 460;
const CONTENT_WIDTH = 84;

/** One of the items that the described item contains, if it is a box. */
const content = node("item", { width: CONTENT_WIDTH, height: CONTENT_WIDTH, components: [part("Sprite")] }, [
  sprite("item_icon", "", { width: 56, height: 56, y: 2 }),
  label("num", "", "brightTiny", { x: 2, y: -28, width: 74, height: 24, align: "right" }),
]);

/**
 * A bubble about an item, and its pointer, for "seven_welfare_tips" to fill. The pointer points down unless
 * it is rotated.
 */
export function itemBubble(): NodeData[] {
  return [
    nineSlice(
      "tip_bg",
      "images/kit/bubble",
      {
        width: WIDTH,
        height: 220,
        components: [part("Layout", { type: "column", spacing: 12, padding: [24, 22, 24, 28], fits: true })],
      },
      [
        node("layout", { width: WIDTH - 48, height: 96 }, [
          sprite("icon:spr", "", { left: 0, width: 92, height: 92 }),
          node(
            "labs",
            {
              right: 0,
              width: WIDTH - 156,
              height: 96,
              components: [part("Layout", { type: "column", spacing: 4 })],
            },
            [
              label("name:lab", "", "heading", { width: WIDTH - 156, align: "left" }),
              label("typeNd", "", "quiet", { width: WIDTH - 156, align: "left" }),
            ],
          ),
        ]),
        label("des:lab", "", "text", { width: WIDTH - 48, lineHeight: 33, overflow: "grow", align: "left" }),
        node(
          "item_view",
          {
            width: WIDTH - 48,
            height: CONTENT_WIDTH,
            components: [part("Layout", { type: "row", spacing: 10, wraps: true, fits: true })],
          },
          [content],
        ),
        button("btnDetails", "blue", "i18n_425", { width: 190, height: 72, size: 28 }),
      ],
    ),
    sprite("tip_arrow", "images/kit/tip_arrow", { width: 52, height: 36, anchorY: 0 }),
  ];
}
