import type { NodeData } from "#engine/prefab";
import { label, node, part, richText, SCREEN, sliced, sprite } from "#kit/build";
import { palette } from "#kit/palette";
import { outlined } from "#kit/text";

const WIDTH = 500;
export const INSIDE = WIDTH - 60;

/** A wooden bubble with an arrow below it, for bright texts. */
export const bubbleWindow = (name: string, children: NodeData[]) =>
  node(name, SCREEN, [
    sliced("windowNode", "images/kit/bubble", { width: WIDTH, height: 160, color: palette.wood }, [
      node(
        "layout",
        {
          y: 4,
          width: INSIDE,
          height: 100,
          components: [part("Layout", { type: "column", spacing: 6, fits: true })],
        },
        children,
      ),
      sprite("arrow", "images/kit/tip_arrow", {
        bottom: -31,
        stays: true,
        width: 52,
        height: 36,
        color: palette.wood,
      }),
    ]),
  ]);

export default () =>
  bubbleWindow("personal_role_skill_detail", [
    label("des:lab", "", outlined(30), { width: INSIDE, lineHeight: 40, overflow: "grow" }),
    richText("lock:ric", "brightSmall", { lineHeight: 30 }),
    label("des2", "i18n_79", "brightSmall", { width: INSIDE, height: 30 }),
  ]);
