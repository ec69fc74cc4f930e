import { type NodeData, Prefab, ref } from "#engine/prefab";
import { label, type NodeOptions, node, part, richText, sliced, sprite } from "#kit/build";
import { button, inLine, pressable, roundButton } from "#kit/buttons";
import { inner, panel, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { gradeBadge, thumbs } from "./parts";

const KIT = "images/kit/";
const ICON = "images/icon/";

const PAGE = { width: 720, height: 936 };
const TAB = { width: 108, height: 84 };
const BOARD = { width: 704, height: 836 };
const LIST = { width: 652, height: 556 };
const CELL = { width: 632, height: 104 };
const PADLOCK = 60;

const held = (margins: Record<string, number>) => ({ components: [part("Align", margins)] });

/** The other tabs are copies of the first one. */
const tab = sliced(
  "tab1",
  `${KIT}tab_off`,
  { ...TAB, components: [part("Toggle", { mark: ref("checked") })] },
  [
    sliced("checked", `${KIT}tab_on`, TAB),
    sprite("icon:spr", "images/hall/role/contract_page0", { y: -4, width: 54, height: 54 }),
    sprite("lock", `${ICON}lock`, { x: 32, y: 16, width: 38, height: 38, active: false }),
  ],
);

const padlock = (name: string, color: "grey" | "orange", icon: string) =>
  sprite(name, `${KIT}round_${color}`, { right: 12, width: PADLOCK, height: PADLOCK }, [
    sprite("icon", `${ICON}${icon}`, { y: 3, width: 40, height: 40 }),
  ]);

const covered: NodeData = {
  ...label("covered:lab", "", "quiet", { left: 102, width: CELL.width - 140, align: "left" }),
  children: [sprite("padlock", `${ICON}lock`, { x: -290, width: 56, height: 56 })],
};

const cell = row("personal_contract_cell", { ...CELL, components: [pressable(0.97)] }, [
  covered,
  node("open", CELL, [
    gradeBadge({ left: 14 }),
    sliced("words", `${KIT}pill`, { left: 84, width: 396, height: 76 }),
    richText("attr:ric", outlined(22), { left: 102, maxWidth: 368, lineHeight: 28 }),
    sprite("sole", `${ICON}crown`, { left: 8, y: 32, width: 34, height: 34 }),
    thumbs({ right: 80 }),
    padlock("unlocked", "grey", "unlock"),
    padlock("locked", "orange", "lock"),
  ]),
]);

const view = { width: CELL.width + 8, height: LIST.height - 12 };
const slots = {
  content: ref("view/content"),
  vertical: true,
  spacing: 4,
  cellItemPrefab: new Prefab(cell),
};

/** As long as the screen has room for it. */
const list = node(
  "common_table_view",
  { ...view, components: [part("common_table_view", slots), part("Align", { top: 84, bottom: 208 })] },
  [
    node("view", { ...view, components: [part("Mask"), part("Align", { top: 0, bottom: 0 })] }, [
      node("content", { ...view, anchorY: 1, y: view.height / 2 }),
    ]),
  ],
);

const cost = (name: string) =>
  sliced(name, `${KIT}pill`, { width: 190, height: 50, components: [pressable()] }, [
    sprite("icon:spr", "", { left: 8, width: 42, height: 42 }),
    label("count:lab", "", outlined(24), { x: 22, width: 126 }),
  ]);

const line = (name: string, options: NodeOptions, children: NodeData[]) =>
  node(name, { width: 660, ...options, components: [inLine(20), ...(options.components ?? [])] }, children);

const page = node("page", { ...BOARD, ...held({ top: 84, bottom: 8 }) }, [
  panel("board", { ...BOARD, ...held({ top: 0, bottom: 0 }) }),
  node("passive", { width: 560, height: 40, x: -36, ...held({ top: 24 }) }, [
    label("title:lab", "i18n_50", "strong", { left: 10, width: 190, align: "left" }),
    label("value:lab", "", "gain", { left: 204, width: 350, align: "left" }),
  ]),
  roundButton("btn_tip", "info", { x: 304, width: 56, ...held({ top: 16 }) }),
  inner("inner", { ...LIST, ...held({ top: 78, bottom: 202 }) }),
  list,
  line("hint", { height: 44, ...held({ bottom: 152 }) }, [
    node("btn_attr_tip", { width: 600, height: 44, components: [inLine(8), pressable()] }, [
      label("text:lab", "i18n_49", "quiet"),
      sprite("sign", `${KIT}info`, { width: 34, height: 34 }),
    ]),
  ]),
  line("costs", { height: 50, ...held({ bottom: 102 }) }, [cost("refine_item"), cost("lock_item")]),
  line("buttons", { height: 80, ...held({ bottom: 20 }) }, [
    button("btn_auto", "blue", "i18n_53", { width: 180, height: 76, size: 30, icon: `${ICON}auto` }),
    button("btn_refined", "green", "i18n_52", { width: 200, height: 76, size: 32, pays: true }),
  ]),
]);

/** The pacts, as a page of the personal screen. */
export default () =>
  node("personal_contract_view", { ...PAGE, ...held({ left: 0, right: 0, top: 0, bottom: 0 }) }, [
    node("pages", { ...PAGE, ...held({ left: 0, right: 0, top: 0, bottom: 0 }) }, [page]),
    node(
      "tabs",
      {
        width: 696,
        height: TAB.height,
        components: [
          part("Align", { top: 4 }),
          part("Layout", { type: "row", spacing: 4, alignX: "left" }),
          part("tab_container", { node_content: ref("^pages"), names_page_script: [":page"] }),
        ],
      },
      [tab],
    ),
  ]);
