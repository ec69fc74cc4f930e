import { ref } from "#engine/prefab";
import { bar } from "#kit/bars";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, bottomSheet, card } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { drapes, fillScreen, tabs } from "#kit/windows";
import { PAGE_SIZE, passButton } from "./parts";

const IMAGE_SIZE = { width: 720, height: 340 };
const BOARD_TOP = 458;
const BOTTOM_MARGIN = 128;
/** Y position of the wooden shelf's center, between the image and the panel. */
const SHELF_Y = -IMAGE_SIZE.height / 2 - 62;
const TAB_WIDTH = 200;
const BUY_BUTTON_SIZE = { width: 246, height: 88 };
const PAGE_NAMES = ["battlepass_reward_page", "battlepass_task_page"] as const;
const TAB_TITLES = ["i18n_182", "i18n_183"];

/** The level of the pass, and the progress to the next one. */
const levelProgress = card("pro_panel", { top: 306, width: 560, height: 88 }, [
  sprite("item_icon", "", { left: 14, width: 72, height: 72 }),
  bar("pro_bar:pro", { left: 100, width: 356, height: 44, color: "green", progress: 0 }),
  label("pro:lab", "", outlined(24), { left: 110, width: 336, height: 32, align: "center" }),
  sprite("star", "images/icon/star", { right: 8, width: 86, height: 86 }),
  label("level:lab", "", outlined(30), { right: 12, width: 78, height: 40, y: -2, align: "center" }),
]);

const toggles = tabs("toggleContainer", TAB_TITLES, {
  y: IMAGE_SIZE.height / 2 - BOARD_TOP + 36,
  tabWidth: TAB_WIDTH,
  names: ["toggle_0", "toggle_1"],
  tabExtras: () => [
    badge("redpoint", { x: TAB_WIDTH / 2 - 18, y: 26, width: 34, height: 34, active: false }),
  ],
  components: [part("tab_container", { names_page_script: PAGE_NAMES, node_content: ref("^content_node") })],
});

const top = node("top", { ...IMAGE_SIZE, top: 0, pinned: true }, [
  sprite("top_bg", "", IMAGE_SIZE),
  nineSlice("counter", "images/kit/shelf", { y: SHELF_Y, width: 728, height: 160 }),
  node("top_spine", { y: -60 }),
  nineSlice("top_titlebg", "images/kit/ribbon_red", { top: 12, width: 430, height: 76 }, [
    label("topTitile:lab", "", textStyles.title, { y: 4, width: 300, height: 56 }),
  ]),
  nineSlice("clock", "images/kit/pill", { left: 12, top: 100, width: 200, height: 38 }, [
    sprite("icon", "images/icon/clock", { left: -2, width: 40, height: 40 }),
  ]),
  label("LeftTime:lab", "i18n_181", textStyles.brightSmall, {
    left: 52,
    top: 102,
    width: 150,
    height: 32,
    align: "center",
  }),
  levelProgress,
  toggles,
]);

const nextSeasonButton = node("nextPass", { width: 92, height: 92, active: false }, [
  sprite("nextPass:but", "images/kit/round_purple", { width: 84, height: 84, components: [pressable()] }, [
    sprite("icon", "", { y: 8, width: 60, height: 68 }),
    label("text:lab", "i18n_11802", "brightTiny", { y: -34, width: 104, height: 28 }),
  ]),
]);

/** The season's image on top, its rewards and tasks on a panel below. */
export default () =>
  node(
    "battlepass_window",
    {
      ...DESIGN_SIZE,
      components: [
        fillScreen(),
        part("battlepass_window", {
          top_titlebg: "images/kit/ribbon_red",
          top_titlebg_1: "images/kit/ribbon_purple",
        }),
      ],
    },
    [
      drapes(palette.purple),
      top,
      bottomSheet("board", { top: BOARD_TOP }),
      node("content_node", { ...PAGE_SIZE, top: BOARD_TOP + 28, bottom: BOTTOM_MARGIN, pinned: true }),
      node(
        "btm",
        {
          bottom: 0,
          pinned: true,
          width: 700,
          height: BOTTOM_MARGIN,
          components: [part("Layout", { type: "row", spacing: 16 })],
        },
        [
          roundButton("close:but", "back", { width: 76 }),
          passButton("buyPass:but1", BUY_BUTTON_SIZE, [{ name: "text:lab", text: "i18n_180", size: 34 }]),
          passButton("buyPass:but2", BUY_BUTTON_SIZE, [{ name: "text:lab", text: "i18n_8000166", size: 34 }]),
          nextSeasonButton,
        ],
      ),
    ],
  );
