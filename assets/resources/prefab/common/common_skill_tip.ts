import { label, node, part, SCREEN, sliced, sprite } from "#kit/build";

const WIDTH = 520;
/** How far the bubble extends down to the image that it explains. */
const LOWER = 46;

export default () =>
  node("common_skill_tip", SCREEN, [
    node("windowNode", { width: WIDTH, height: 200, anchorY: 0 }, [
      sliced(
        "bg",
        "images/kit/bubble",
        { bottom: -LOWER, top: LOWER, stays: true, width: WIDTH, height: 200 },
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
      sprite("arrow", "images/kit/tip_arrow", { bottom: -LOWER - 29, stays: true, width: 52, height: 36 }),
    ]),
  ]);
