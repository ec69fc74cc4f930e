import { ref } from "#engine/prefab";
import { counter } from "#kit/bars";
import { DESIGN_SIZE, label, type NodeOptions, nineSlice, node, part, richText, sprite } from "#kit/build";
import { type ButtonColor, button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, inner, panel, ribbon, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen, TAB_PADDING, wallpaper } from "#kit/windows";
import { masteryPoint, treeArea } from "../personal/mastery/parts";

const PANEL_BOX = { width: 700, height: 1150, y: -20 };
const INNER_WIDTH = PANEL_BOX.width - 52;
const TREE_BOX = { top: 124, width: INNER_WIDTH, height: 706 };
const DETAIL_BOX = { top: 840, width: INNER_WIDTH, height: 284 };
const TAB_SIZE = { width: 184, height: 78 };
const ICON_WIDTH = 30;

/** A tab with a single title for both states. The window changes the title's color. */
const tab = (name: string, title: string, x: number, extraNodes: ReturnType<typeof node>[] = []) =>
  nineSlice(
    name,
    "images/kit/tab_off",
    { ...TAB_SIZE, x, components: [part("Toggle", { mark: ref("checked"), isChecked: x < 0 })] },
    [
      nineSlice("checked", "images/kit/tab_on", TAB_SIZE),
      label("lbl_title", title, outlined(26), { y: -6, width: TAB_SIZE.width - TAB_PADDING, height: 40 }),
      ...extraNodes,
      badge("redpoint", { x: 74, y: 24, width: 34, height: 34, active: false }),
    ],
  );

const lock = node("lock", { ...TAB_SIZE, components: [pressable()] }, [
  sprite("icon", "images/icon/lock", { y: -6, width: 44, height: 44 }),
]);

const tree = treeArea("tech_tree", {
  area: TREE_BOX,
  layers: ["mastery_points", "mastery_points_icon", "mastery_points_label"],
  tree: "guild_mastery_tree",
  point: "guild_mastery_point",
});

const effectSize = { width: 220, height: 104 };

const effectBoard = (name: string, x: number) =>
  inner(name, { ...effectSize, x }, [
    richText("lbl", "strong", { maxWidth: effectSize.width - 20, lineHeight: 32 }),
  ]);

/** A button with a price, in white or red. The window shows one of the two. */
const buttonWithPrice = (
  name: string,
  color: ButtonColor,
  text: string,
  options: NodeOptions,
  icon: string,
) => {
  const priceStyle = outlined(24);
  const fixed = [
    label("title:lab", text, outlined(29), { y: 20, width: (options.width ?? 200) - 32, height: 38 }),
    node("cost", { y: -18, width: (options.width ?? 200) - 32, height: 34, components: [rowLayout(6)] }, [
      sprite("icon", icon, { width: ICON_WIDTH + 4, height: ICON_WIDTH + 4 }),
      label("num", "", priceStyle),
      label("num_red", "", { ...priceStyle, color: palette.brightRed }, { active: false }),
    ]),
  ];
  return button(name, color, "", { ...options, pays: true, fixed });
};

const BLOCK_POSITION = { x: 74, y: 62 };

const detail = row("detail", DETAIL_BOX, [
  masteryPoint("mastery_point", { x: -232, y: 58 }),
  node("one_attr", { ...BLOCK_POSITION, width: 464, height: 104 }, [
    inner("attr", { width: 464, height: 104 }, [
      label("lbl", "", textStyles.strong, { width: 436, height: 84, overflow: "shrink" }),
    ]),
  ]),
  node("two_attr", { ...BLOCK_POSITION, width: 464, height: 104 }, [
    effectBoard("attr1", -122),
    sprite("arrow", "images/icon/arrow_right", { width: 32, height: 32 }),
    effectBoard("attr2", 122),
  ]),
  node("btns", { y: -78, width: INNER_WIDTH, height: 96 }, [
    buttonWithPrice(
      "reset",
      "blue",
      "i18n_102",
      { x: -206, width: 180, height: 92 },
      "images/item/item_11011001",
    ),
    buttonWithPrice(
      "strengthen",
      "green",
      "i18n_21",
      { x: 74, width: 300, height: 92 },
      "images/item/item_11022004",
    ),
  ]),
]);

export default () =>
  node("guild_mastery_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    wallpaper("background", "images/background/guild"),
    panel("win_node", PANEL_BOX, [
      node(
        "toggle_container",
        {
          x: -136,
          y: 490,
          width: 2 * TAB_SIZE.width,
          height: TAB_SIZE.height,
          components: [part("ToggleContainer")],
        },
        [
          tab("toggle_common", "i18n_100", -TAB_SIZE.width / 2),
          tab("toggle_break", "i18n_54", TAB_SIZE.width / 2, [lock]),
        ],
      ),
      roundButton("help", "info", { x: 78, y: 492, width: 50 }),
      counter("item", { x: 218, y: 492, width: 176 }),
      inner("common_bg", { ...TREE_BOX, tone: "sky" }),
      inner("break_bg", { ...TREE_BOX, tone: "violet", active: false }),
      tree,
      detail,
      ribbon("ribbon", "i18n_31710007", { width: 460, y: PANEL_BOX.height / 2 + 2, color: "green" }),
      roundButton("close", "close", { x: PANEL_BOX.width / 2 - 22, y: PANEL_BOX.height / 2 - 22 }),
    ]),
  ]);
