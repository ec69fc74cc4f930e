import { label, node, part, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { badge, inner, row } from "#kit/panels";

const HEIGHT = 126;
const BUTTON_AREA = { right: 16, width: 152, height: 76 };

/** A task of an event, as wide as its list. */
export function milestoneCell(name: string, width: number) {
  const size = { width, height: HEIGHT };
  const claim = button("get_reward:but", "green", "i18n_201", {
    ...BUTTON_AREA,
    fixed: [badge("redpoint", { x: 66, y: 28, width: 34, height: 34 })],
  });
  return node(name, size, [
    row("normal_bg", size),
    inner("complete_bg", { ...size, tone: "leaf" }),
    label("desc:lab", "", "strong", { left: 20, top: 14, width: 220, height: 62 }),
    label("progress:lab", "", "quiet", { left: 20, bottom: 16, width: 220, height: 34 }),
    node("rewards", {
      left: 246,
      width: 226,
      height: 106,
      components: [part("Layout", { type: "row", spacing: 6, countsScale: true })],
    }),
    claim,
    goButton("goto:but", BUTTON_AREA),
    node("received", BUTTON_AREA, [
      sprite("check", "images/kit/check", { y: 12, width: 52, height: 52 }),
      label("text:lab", "i18n_210", "gain", { y: -26, width: 146, height: 28 }),
    ]),
  ]);
}
