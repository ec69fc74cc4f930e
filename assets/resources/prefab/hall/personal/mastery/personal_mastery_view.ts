import { counter } from "#kit/bars";
import { label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { badge, inner, plate, ribbon, row } from "#kit/panels";
import { textStyles } from "#kit/text";
import { tabs } from "#kit/windows";
import { masteryPoint, PANEL_SIZE, treeArea } from "./parts";

const INNER_WIDTH = PANEL_SIZE.width - 52;
const TREE_BOX = { top: 122, width: INNER_WIDTH, height: 616 };
const DETAIL_BOX = { top: 748, width: INNER_WIDTH, height: 336 };
const TAB_BOX = { width: 180, height: 78, x: -206, y: 472 };
const BLOCK_BOX = { x: 72, y: 66, width: 464, height: 164 };
const COLUMN_WIDTH = 216;

const treeTabs = tabs("tabs", ["i18n_100", "i18n_54"], {
  x: TAB_BOX.x + TAB_BOX.width / 2,
  y: TAB_BOX.y,
  tabWidth: TAB_BOX.width,
  names: ["toggle_common", "toggle_break"],
  tabExtras: () => [badge("redpoint", { x: 74, y: 24, width: 34, height: 34, active: false })],
});

const tree = treeArea("tree", {
  area: TREE_BOX,
  layers: ["nodes", "icons", "labels"],
  tree: "personal_mastery_tree",
  point: "personal_mastery_point",
});

/** Name and value of a property. Some names need two lines. */
const propertyRow = (name: string, y: number) =>
  node(name, { y, width: COLUMN_WIDTH - 20, height: 50 }, [
    label("name:lab", "", textStyles.quiet, { left: 0, width: 112, height: 50 }),
    label("value:lab", "", textStyles.gain, { x: 58, width: 80, height: 30, align: "right" }),
  ]);

const propertyColumn = (name: string, x: number) =>
  inner(name, { x, width: COLUMN_WIDTH, height: 112 }, [propertyRow("row1", 26), propertyRow("row2", -26)]);

const requirement = (name: string) =>
  plate(name, { width: 138, height: 48 }, [
    sprite("icon:spr", "", { x: -46, width: 38, height: 38 }),
    label("stage:lab", "", textStyles.brightSmall, { x: -4, width: 44, height: 32, align: "right" }),
    label("need:lab", "", textStyles.brightSmall, { left: 88, width: 46, height: 32 }),
  ]);

/** A notice in place of the upgrade button, for talents that are complete or locked. */
const notice = (color: string, text: string) =>
  nineSlice("notice", `images/kit/button_${color}`, { x: 0, y: -172, width: 300, height: 92 }, [
    label("text:lab", text, textStyles.smallButton, { y: 4, width: 264, height: 44 }),
  ]);

const block = (name: string, children: Parameters<typeof node>[2], options: NodeOptions = {}) =>
  node(name, { ...BLOCK_BOX, ...options }, children);

const detail = row("detail", DETAIL_BOX, [
  masteryPoint("point", { x: -232, y: 66 }),
  block("stages", [
    propertyColumn("now", -124),
    sprite("arrow", "images/icon/arrow_right", { width: 34, height: 34 }),
    propertyColumn("next", 124),
  ]),
  block(
    "complete",
    [
      label("effect:lab", "", textStyles.strong, { width: BLOCK_BOX.width, height: 90 }),
      notice("yellow", "i18n_101"),
    ],
    { active: false },
  ),
  block(
    "unlock",
    [
      label("effect:lab", "", textStyles.strong, { y: 46, width: BLOCK_BOX.width, height: 64 }),
      label("caption:lab", "i18n_8000764", textStyles.quiet, { y: -4, width: BLOCK_BOX.width, height: 30 }),
      node(
        "needs",
        {
          y: -48,
          width: BLOCK_BOX.width,
          height: 48,
          components: [part("Layout", { type: "row", spacing: 12 })],
        },
        [requirement("need1"), requirement("need2"), requirement("need3")],
      ),
      notice("grey", "i18n_22"),
    ],
    { active: false },
  ),
  button("btn_reset", "blue", "i18n_102", {
    x: -206,
    y: -106,
    width: 180,
    height: 92,
    size: 28,
    cost: { icon: "images/item/item_11011001", text: "" },
  }),
  button("btn_strengthen", "green", "i18n_21", {
    x: 72,
    y: -106,
    width: 300,
    height: 92,
    size: 32,
    cost: { icon: "images/item/item_11022001", text: "" },
    components: [part("touch_count_node")],
  }),
]);

export default () =>
  node("personal_mastery_view", { ...PANEL_SIZE }, [
    treeTabs,
    node(
      "lock",
      {
        x: TAB_BOX.x + TAB_BOX.width,
        y: TAB_BOX.y,
        width: TAB_BOX.width,
        height: TAB_BOX.height,
        components: [pressable()],
      },
      [sprite("icon", "images/icon/lock", { x: 66, y: 16, width: 40, height: 40 })],
    ),
    roundButton("btn_help", "info", { x: 92, y: 478, width: 52 }),
    counter("item_bar", { x: 216, y: 478, width: 180 }),
    inner("common_bg", { ...TREE_BOX, tone: "sky" }),
    inner("break_bg", { ...TREE_BOX, tone: "violet", active: false }),
    tree,
    detail,
    ribbon("ribbon", "i18n_30", { width: 460, y: PANEL_SIZE.height / 2 + 2, color: "green" }),
  ]);
