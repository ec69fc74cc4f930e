import { type NodeData, ref } from "#engine/prefab";
import { KIT_FOLDER, label, type NodeOptions, nineSlice, node, part, richText, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { inner, panel, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { fill, table } from "#kit/windows";
import { gradeIcon, thumbs } from "./parts";

const ICON_FOLDER = "images/icon/";

const PAGE_SIZE = { width: 720, height: 936 };
const TAB_SIZE = { width: 108, height: 84 };
const BOARD_SIZE = { width: 704, height: 844 };
const LIST_SIZE = { width: 652, height: 564 };
const CELL_SIZE = { width: 632, height: 104 };
const PADLOCK_WIDTH = 60;

/** The view copies this tab for the others. */
const tab = nineSlice(
  "tab1",
  `${KIT_FOLDER}tab_off`,
  { ...TAB_SIZE, components: [part("Toggle", { mark: ref("checked") })] },
  [
    nineSlice("checked", `${KIT_FOLDER}tab_on`, TAB_SIZE),
    sprite("icon:spr", "images/hall/role/contract_page0", { y: -4, width: 54, height: 54 }),
    sprite("lock", `${ICON_FOLDER}lock`, { x: 32, y: 16, width: 38, height: 38, active: false }),
  ],
);

const padlock = (name: string, color: "grey" | "orange", icon: string) =>
  sprite(name, `${KIT_FOLDER}round_${color}`, { right: 12, width: PADLOCK_WIDTH, height: PADLOCK_WIDTH }, [
    sprite("icon", `${ICON_FOLDER}${icon}`, { y: 3, width: 40, height: 40 }),
  ]);

const emptySlotLabel: NodeData = {
  ...label("covered:lab", "", "quiet", { left: 102, width: CELL_SIZE.width - 140 }),
  children: [sprite("padlock", `${ICON_FOLDER}lock`, { x: -290, width: 56, height: 56 })],
};

const cell = row("personal_contract_cell", { ...CELL_SIZE, components: [pressable(0.97)] }, [
  emptySlotLabel,
  node("open", CELL_SIZE, [
    gradeIcon({ left: 14 }),
    nineSlice("words", `${KIT_FOLDER}pill`, { left: 84, width: 396, height: 76 }),
    richText("attr:ric", outlined(22), { left: 102, maxWidth: 368, lineHeight: 28 }),
    sprite("sole", `${ICON_FOLDER}crown`, { left: 8, y: 32, width: 34, height: 34 }),
    thumbs({ right: 80 }),
    padlock("unlocked", "grey", "unlock"),
    padlock("locked", "orange", "lock"),
  ]),
]);

/** The attributes of a pact, in a list as high as the screen allows. */
const list = table("common_table_view", cell, {
  top: 84,
  bottom: 208,
  pinned: true,
  width: CELL_SIZE.width + 8,
  height: LIST_SIZE.height - 12,
  values: { spacing: 4 },
});

const costPill = (name: string) =>
  nineSlice(name, `${KIT_FOLDER}pill`, { width: 190, height: 50, components: [pressable()] }, [
    sprite("icon:spr", "", { left: 8, width: 42, height: 42 }),
    label("count:lab", "", outlined(24), { x: 22, width: 126 }),
  ]);

const centeredRow = (name: string, options: NodeOptions, children: NodeData[]) =>
  node(
    name,
    { width: 660, ...options, components: [rowLayout(20), ...(options.components ?? [])] },
    children,
  );

const page = node("page", { ...BOARD_SIZE, top: 84, bottom: 8, pinned: true }, [
  panel("board", { ...BOARD_SIZE, top: 0, bottom: 0, pinned: true }),
  node("passive", { width: 560, height: 40, x: -36, top: 24, pinned: true }, [
    label("title:lab", "i18n_50", "strong", { left: 10, width: 190 }),
    label("value:lab", "", "gain", { left: 204, width: 350 }),
  ]),
  roundButton("btn_tip", "info", { x: 304, width: 56, top: 16, pinned: true }),
  inner("inner", { ...LIST_SIZE, top: 78, bottom: 202, pinned: true }),
  list,
  centeredRow("hint", { height: 44, bottom: 152, pinned: true }, [
    node("btn_attr_tip", { width: 600, height: 44, components: [rowLayout(8), pressable()] }, [
      label("text:lab", "i18n_49", "quiet"),
      sprite("sign", `${KIT_FOLDER}info`, { width: 34, height: 34 }),
    ]),
  ]),
  centeredRow("costs", { height: 50, bottom: 102, pinned: true }, [
    costPill("refine_item"),
    costPill("lock_item"),
  ]),
  centeredRow("buttons", { height: 80, bottom: 20, pinned: true }, [
    button("btn_auto", "blue", "i18n_53", { width: 180, height: 76, size: 30, icon: `${ICON_FOLDER}auto` }),
    button("btn_refined", "green", "i18n_52", { width: 200, height: 76, size: 32, pays: true }),
  ]),
]);

/** The pacts, as a page of the personal screen. */
export default () =>
  node("personal_contract_view", { ...PAGE_SIZE, components: [fill()] }, [
    node("pages", { ...PAGE_SIZE, components: [fill()] }, [page]),
    node(
      "tabs",
      {
        top: 4,
        pinned: true,
        width: 696,
        height: TAB_SIZE.height,
        components: [
          part("Layout", { type: "row", spacing: 4, alignX: "left" }),
          part("tab_container", { node_content: ref("^pages"), names_page_script: [":page"] }),
        ],
      },
      [tab],
    ),
  ]);
