import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";

const WIDTH = 520;
/** How far the bubble is moved down from its window, towards the image that it explains. */
const BUBBLE_OFFSET_Y = 46;

export default () =>
  node("common_skill_tip", DESIGN_SIZE, [
    node("windowNode", { width: WIDTH, height: 200, anchorY: 0 }, [
      nineSlice(
        "bg",
        "images/kit/bubble",
        { bottom: -BUBBLE_OFFSET_Y, top: BUBBLE_OFFSET_Y, pinned: true, width: WIDTH, height: 200 },
        [
          node(
            "layout",
            {
              width: WIDTH - 60,
              height: 120,
              components: [part("Layout", { type: "column", spacing: 8, fits: true })],
            },
            [
              label("name", "", "heading", { width: WIDTH - 60 }),
              label("des", "", "text", { width: WIDTH - 60, lineHeight: 34, overflow: "grow" }),
            ],
          ),
        ],
      ),
      sprite("arrow", "images/kit/tip_arrow", {
        bottom: -BUBBLE_OFFSET_Y - 29,
        pinned: true,
        width: 52,
        height: 36,
      }),
    ]),
  ]);
