import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, inner, row } from "#kit/panels";
import { table } from "#kit/windows";
import { PAGE, page, until } from "./parts";

const ROW = { width: PAGE.width - 12, height: 126 };
const BUTTON = { right: 16, width: 152, height: 76 };
const TOP = 60;

const claim = button("get_reward:but", "green", "i18n_201", BUTTON);
claim.children?.push(badge("redpoint", { x: 66, y: 28, width: 34, height: 34 }));

const cell = node("ten_thousand_draw_task_item", ROW, [
  row("normal_bg", ROW),
  inner("complete_bg", { ...ROW, tone: "leaf" }),
  label("desc:lab", "", "strong", { left: 20, top: 14, width: 220, height: 62, align: "left" }),
  label("progress:lab", "", "quiet", { left: 20, bottom: 20, width: 220, height: 34, align: "left" }),
  node("rewards", {
    left: 246,
    width: 226,
    height: 106,
    components: [part("Layout", { type: "row", spacing: 6, countsScale: true })],
  }),
  claim,
  button("goto:but", "orange", "i18n_13835", BUTTON),
  node("received", BUTTON, [sprite("check", "images/kit/check", { width: 62, height: 62 })]),
]);

const time = until({ top: 4 });

export default () =>
  page("ten_thousand_draw_task_view", [
    { ...time, components: [...(time.components ?? []), part("common_countdown")] },
    inner("board", { bottom: 0, width: PAGE.width, height: PAGE.height - TOP }),
    table("list", cell, {
      bottom: 6,
      width: ROW.width,
      height: PAGE.height - TOP - 12,
      values: { spacing: 8, PaddingUp: 8, PaddingDown: 8 },
    }),
  ]);
