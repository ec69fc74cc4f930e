import type { NodeData } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, inner } from "#kit/panels";
import { popUp, table, tabs } from "#kit/windows";

const WIDTH = 680;
const HEIGHT = 1130;
const INNER_WIDTH = WIDTH - 56;
const TAB_WIDTH = 156;
const LIST_SIZE = { width: INNER_WIDTH - 20, height: 560 };

/** The player as others see them. */
const preview = inner("preview", { top: 58, width: INNER_WIDTH, height: 160, tone: "sky" }, [
  node("head", { left: 28, width: 116, height: 116 }),
  sprite("title", "", { x: 170 - INNER_WIDTH / 2, top: 20, anchorX: 0, width: 232, height: 54 }),
  nineSlice("bubble", "", { left: 176, bottom: 14, width: 330, height: 64 }, [
    label("text:lab", "i18n_31080001", "text", { width: 270, height: 40 }),
  ]),
]);

const tabRow = tabs("tabs", ["i18n_599", "i18n_600", "i18n_601", "i18n_602"], {
  top: 232,
  tabWidth: TAB_WIDTH,
  titleHeight: 46,
  tabExtras: () => [
    badge("redpoint", { x: TAB_WIDTH / 2 - 16, y: 26, width: 34, height: 34, active: false }),
  ],
});

function list(name: string, cell: string, height: number, titleHeight = 0): NodeData {
  const row = part("Layout", { type: "row", spacing: 12, alignX: "left" });
  return table(name, node(cell, { width: LIST_SIZE.width, height, components: [row] }), {
    bottom: 10,
    width: LIST_SIZE.width,
    height: LIST_SIZE.height - titleHeight,
    values: { spacing: 12, PaddingUp: 8, PaddingDown: 8 },
  });
}

const lists = inner("lists", { top: 302, width: INNER_WIDTH, height: LIST_SIZE.height + 20 }, [
  label("head_title_item", "i18n_607", "strong", { left: 20, top: 10, width: 300, height: 36 }),
  list("list1", "head_item_cell", 132, 40),
  list("list2", "headframe_item_cell", 132),
  list("list3", "title_item_cell", 102),
  list("list4", "bubble_item_cell", 112),
]);

const line = (name: string, title: string, top: number, height = 32): NodeData[] => [
  label(`${name}_title`, title, "quiet", { left: 4, top, width: 130, height: 32 }),
  label(`${name}:lab`, "", "text", { left: 140, top, width: 270, height, alignY: "top" }),
];

const details = node("details", { bottom: 30, width: INNER_WIDTH, height: 216 }, [
  label("name:lab", "", "heading", { left: 4, top: 2, width: 406, height: 42 }),
  ...line("expires", "i18n_603", 52),
  ...line("bonus", "i18n_604", 90),
  ...line("way", "i18n_605", 128, 84),
  button("use", "green", "i18n_506", { right: 0, bottom: 50, width: 196, height: 96 }),
]);

export default () =>
  popUp(
    "decorate_window",
    "i18n_598",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", panelName: "windowNode", closeName: "close" },
    [preview, tabRow, lists, details],
  );
