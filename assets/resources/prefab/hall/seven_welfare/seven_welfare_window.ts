import { Prefab, ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, roundButton, rowLayout } from "#kit/buttons";
import { badge, panel, plate, ribbon } from "#kit/panels";
import { fillScreen, table, wallpaper } from "#kit/windows";
import { QUEST_CELL_SIZE } from "./quest_cell";
import quest from "./seven_welfare_item";
import questType2 from "./seven_welfare_item_type2";
import box from "./seven_welfare_pro";

const NAME = "seven_welfare_window";
const DAY_TEXTS = ["i18n_462", "i18n_463", "i18n_464", "i18n_465", "i18n_466", "i18n_467", "i18n_468"];
const TAB_SIZE = { width: 92, height: 72 };
const OPEN_IMAGE = "images/kit/button_blue";

/** Size of the row of boxes above the bar. */
const BOXES_SIZE = { width: 640, height: 142 };
/**
 * X position of the bar's end. It is below the center of the last box, so that the bar reaches each box at
 * its center.
 */
const BAR_END_X = BOXES_SIZE.width / 2 - 42 + 12;
const BAR_WIDTH = 612;

const top = node("top", { y: 400, width: 720, height: 460 }, [
  ribbon("title_bg", "", { y: 168, width: 660, height: 88, color: "red" }),
  plate("time", { y: 98, width: 380, height: 44 }, [
    sprite("clock", "images/icon/clock", { left: -2, width: 46, height: 46 }),
    label("text:lab", "i18n_460", "brightSmall", { left: 50, width: 176, height: 34 }),
  ]),
  label("left_time:lab", "", "brightSmall", { x: 112, y: 98, width: 130, height: 34, align: "right" }),
  panel("board", { y: -65, width: 704, height: 236 }),
  node("layout", { y: 18, width: 640, height: 44, components: [rowLayout(6)] }, [
    label("text:lab", "i18n_459", "heading"),
    label("cur_num:lab", "0", "heading"),
    label("max_num:lab", "/70", "heading"),
  ]),
  bar("all_task:pro", {
    x: BAR_END_X - BAR_WIDTH / 2,
    y: -134,
    width: BAR_WIDTH + 12,
    height: 34,
    color: "yellow",
  }),
  node("pro_view", {
    x: 12,
    y: -80,
    ...BOXES_SIZE,
    components: [part("Layout", { type: "row", spacing: (BOXES_SIZE.width - 7 * 84) / 6 })],
  }),
]);

const dayTab = (text: string, index: number) =>
  nineSlice(
    `toggle${index + 1}`,
    OPEN_IMAGE,
    {
      ...TAB_SIZE,
      components: [
        part("Toggle", {
          mark: ref("checked"),
          pressScale: 0.96,
          looks: { up: OPEN_IMAGE, down: OPEN_IMAGE, off: "images/kit/button_grey" },
        }),
      ],
    },
    [
      label("day", text, "brightTiny", { y: 4, width: TAB_SIZE.width - 12, height: 52 }),
      nineSlice("checked", "images/kit/button_orange", TAB_SIZE, [
        label("text:lab", text, "brightTiny", { y: 4, width: TAB_SIZE.width - 12, height: 52 }),
      ]),
      badge("redpoint", { x: 36, y: 28, width: 32, height: 32, active: false }),
    ],
  );

const middle = panel("middle", { y: -137, width: 704, height: 666 }, [
  node(
    "toggleGroup",
    {
      top: 26,
      width: QUEST_CELL_SIZE.width,
      height: TAB_SIZE.height,
      components: [part("ToggleContainer"), part("Layout", { type: "row", spacing: 3 })],
    },
    DAY_TEXTS.map(dayTab),
  ),
  table("common_table_view", questType2, {
    bottom: 30,
    width: QUEST_CELL_SIZE.width,
    height: 526,
    values: { spacing: 8, PaddingUp: 6, PaddingDown: 6 },
  }),
]);

const bottom = node("bottom", { y: -550, width: 720, height: 130 }, [
  plate("hint", { y: 46, width: 460, height: 38 }, [
    label("text:lab", "i18n_469", "brightSmall", { width: 440, height: 32 }),
  ]),
  button("btn_receive", "green", "i18n_267", { y: -22, width: 340, height: 88 }),
  roundButton("btn_close", "back", { x: -300, y: -22 }),
]);

export default () => {
  const values = {
    proItem: new Prefab(box()),
    welfareItem1: new Prefab(quest()),
    welfareItem2: new Prefab(questType2()),
  };
  return node(NAME, { ...DESIGN_SIZE, components: [fillScreen(), part(NAME, values)] }, [
    wallpaper("background", "images/background/hall"),
    top,
    middle,
    bottom,
  ]);
};
