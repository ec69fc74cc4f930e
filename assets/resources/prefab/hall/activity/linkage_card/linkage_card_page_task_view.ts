import { bar } from "#kit/bars";
import { label, node, part, sprite } from "#kit/build";
import { button, goButton } from "#kit/buttons";
import { badge, inner, row } from "#kit/panels";
import { table } from "#kit/windows";
import { PAGE_SIZE, pipFigure, skyBackdrop } from "../linkage86/parts";

const BANNER_HEIGHT = 150;
const BOTTOM_MARGIN = 132;
const LIST_SIZE = { width: PAGE_SIZE.width, height: PAGE_SIZE.height - BANNER_HEIGHT - BOTTOM_MARGIN - 16 };
const TASK_SIZE = { width: LIST_SIZE.width - 12, height: 150 };
const BUTTON_AREA = { right: 14, width: 156, height: 76 };
const TEXT_AREA = { left: 20, width: 278 };

const claim = button("get_reward:but", "green", "i18n_267", {
  ...BUTTON_AREA,
  size: 24,
  lines: 2,
  fixed: [badge("redpoint", { x: 70, y: 30, width: 34, height: 34 })],
});

const taskCell = node("linkage_card_page_task_item", TASK_SIZE, [
  row("normal_bg", TASK_SIZE),
  inner("complete_bg", { ...TASK_SIZE, tone: "leaf" }),
  label("title:lab", "", "label", { ...TEXT_AREA, top: 10, height: 26 }),
  label("desc:lab", "", "strong", { ...TEXT_AREA, top: 36, height: 62, lineHeight: 30 }),
  bar("bar:pro", { ...TEXT_AREA, bottom: 14, height: 32 }),
  label("progress:lab", "", "brightTiny", { ...TEXT_AREA, bottom: 15, height: 30, align: "center" }),
  node("rewards", {
    left: 306,
    width: 162,
    height: 106,
    components: [part("Layout", { type: "row", spacing: 6, countsScale: true })],
  }),
  claim,
  goButton("goto:but", BUTTON_AREA),
  node("received", BUTTON_AREA, [
    sprite("check", "images/kit/check", { y: 12, width: 50, height: 50 }),
    label("text:lab", "i18n_193", "quiet", { y: -26, width: BUTTON_AREA.width, height: 28 }),
  ]),
]);

const friendButton = (name: string, text: string, index: number) =>
  button(name, "blue", text, { x: (index - 1) * 224, bottom: 0, width: 214, height: 78, size: 26 });

export default () =>
  node("linkage_card_page_task_view", PAGE_SIZE, [
    skyBackdrop("banner", { top: 0, width: PAGE_SIZE.width, height: BANNER_HEIGHT }, [
      pipFigure({ x: -256, y: -58, scale: 0.86 }),
      label("title:lab", "i18n_11471", "title", { x: 56, top: 20, width: 480, height: 54 }),
      label("coupons:lab", "i18n_11473", "bright", { x: 56, bottom: 18, width: 490, height: 40 }),
    ]),
    inner("board", { top: BANNER_HEIGHT + 8, ...LIST_SIZE }),
    table("common_table_view", taskCell, {
      top: BANNER_HEIGHT + 14,
      width: TASK_SIZE.width,
      height: LIST_SIZE.height - 12,
      values: { spacing: 8, PaddingUp: 6, PaddingDown: 6 },
    }),
    node("btm", { bottom: 0, width: PAGE_SIZE.width, height: BOTTOM_MARGIN }, [
      label("friends:lab", "i18n_11474", "strong", { top: 8, width: PAGE_SIZE.width - 40, height: 36 }),
      friendButton("btn_bind", "i18n_11477", 0),
      friendButton("btn_code", "i18n_11478", 1),
      friendButton("btn_friend", "i18n_11479", 2),
    ]),
  ]);
