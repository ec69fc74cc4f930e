import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";

const WIDTH = 500;
export const INNER_WIDTH = WIDTH - 60;

/** A wooden bubble with an arrow below it, for bright texts. */
export const bubbleWindow = (name: string, children: NodeData[]) =>
  node(name, DESIGN_SIZE, [
    nineSlice("windowNode", "images/kit/bubble", { width: WIDTH, height: 160, color: palette.wood }, [
      node(
        "layout",
        {
          y: 4,
          width: INNER_WIDTH,
          height: 100,
          components: [part("Layout", { type: "column", spacing: 6, fits: true })],
        },
        children,
      ),
      sprite("arrow", "images/kit/tip_arrow", {
        bottom: -31,
        pinned: true,
        width: 52,
        height: 36,
        color: palette.wood,
      }),
    ]),
  ]);

export default () =>
  bubbleWindow("personal_role_skill_detail", [
    label("des:lab", "", outlined(30), { width: INNER_WIDTH, lineHeight: 40, overflow: "grow" }),
    richText("lock:ric", "brightSmall", { lineHeight: 30 }),
    label("des2", "i18n_79", "brightSmall", { width: INNER_WIDTH, height: 30 }),
  ]);
