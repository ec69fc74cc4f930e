import type { ComponentName } from "#engine/component";
import { type NodeData, Prefab } from "#engine/prefab";
import { KIT_FOLDER, label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { table } from "#kit/windows";

const PAGE_SIZE = { width: 640, height: 776 };
const CELL_SIZE = { width: 632, height: 222 };
const ITEM_WIDTH = 84;

const item = (name: string) =>
  node(name, { width: ITEM_WIDTH, height: ITEM_WIDTH + 24 }, [
    sprite("quality", "images/item/quality_1", { top: 0, width: ITEM_WIDTH, height: ITEM_WIDTH }),
    sprite("icon", "", { top: 12, width: 58, height: 58 }),
    nineSlice("level_back", `${KIT_FOLDER}dark`, { bottom: 2, width: ITEM_WIDTH + 2, height: 30 }),
    label("level:lab", "", outlined(19), { bottom: 5, width: ITEM_WIDTH - 4, height: 24 }),
    node("btn", { width: ITEM_WIDTH, height: ITEM_WIDTH, components: [pressable()] }),
  ]);

const enhanceButton = nineSlice(
  "btn_enhance",
  `${KIT_FOLDER}button_green`,
  { right: 14, y: -26, width: 148, height: 76, components: [pressable()] },
  [
    label("title:lab", "i18n_21", outlined(26), { y: 4, width: 126, height: 36 }),
    badge("redpoint", { x: 64, y: 30, width: 34, height: 34, active: false }),
  ],
);

const cell = (name: ComponentName, itemName: ComponentName) =>
  row(name, { ...CELL_SIZE, components: [part(name, { item_prefab: new Prefab(item(itemName)) })] }, [
    label("name:lab", "", "strong", { left: 20, top: 16, width: 350, height: 36 }),
    node("add_content", { right: 18, top: 14, width: 230, height: 40 }, [
      richText("des:lab", "brightSmall", { right: 0, lineHeight: 30 }),
    ]),
    node("content", {
      left: 18,
      y: -26,
      width: 452,
      height: ITEM_WIDTH + 24,
      components: [part("Layout", { type: "row", spacing: 7, alignX: "left" })],
    }),
    node("lock", CELL_SIZE, [
      row("veil", { ...CELL_SIZE, opacity: 90 }),
      sprite("lock_icon", "images/icon/lock", { x: 230, y: 6, width: 60, height: 60 }),
      label("unlock:lab", "", "quiet", { x: 226, y: -52, width: 150, height: 60 }),
    ]),
    enhanceButton,
    sprite("up_arrow", `${KIT_FOLDER}up`, { right: 128, y: 22, scale: 0.9 }),
  ]);

/** A page of the collection book. */
export const handbookPage = (
  name: ComponentName,
  cellName: ComponentName = "handbook_cell",
  itemName: ComponentName = "handbook_item",
): NodeData =>
  node(name, PAGE_SIZE, [
    table("common_table_view", cell(cellName, itemName), { ...PAGE_SIZE, values: { spacing: 10 } }),
  ]);
