import type { NodeData } from "#engine/prefab";
import { bar } from "./bars";
import { KIT_FOLDER, label, type NodeOptions, nineSlice, node, part, sprite } from "./build";
import { button, pressable, rowLayout } from "./buttons";
import { TILE_SIZE, TILE_WIDTH } from "./items";
import { inner, panel } from "./panels";
import { outlined } from "./text";
import { fill, table } from "./windows";

const SLOT_WIDTH = 100;
/** Space between two tiles. */
const GAP = 15;

/** A slot for something that the player wears: locked, empty or filled. */
function wornSlot(name: string): NodeData {
  return node(name, { width: SLOT_WIDTH, height: SLOT_WIDTH }, [
    sprite("empty", `${KIT_FOLDER}slot_plus`, { width: SLOT_WIDTH, height: SLOT_WIDTH }),
    node("filled", { width: SLOT_WIDTH, height: SLOT_WIDTH }, [
      sprite("quality:spr", "images/item/quality_1", { width: SLOT_WIDTH, height: SLOT_WIDTH }),
      sprite("icon:spr", "", { y: 2, width: 68, height: 68 }),
      nineSlice("tag", `${KIT_FOLDER}level_tag`, { x: 27, y: 38, width: 48, height: 30 }),
      label("level:lab", "", outlined(18), { x: 27, y: 39, width: 42, height: 24 }),
    ]),
    node("lock", { width: SLOT_WIDTH, height: SLOT_WIDTH }, [
      sprite("slot", `${KIT_FOLDER}slot`, { width: SLOT_WIDTH, height: SLOT_WIDTH, gray: true }),
      sprite("sign", "images/icon/lock", { width: 52, height: 52 }),
    ]),
    nineSlice("choose", `${KIT_FOLDER}chosen`, {
      width: SLOT_WIDTH + 10,
      height: SLOT_WIDTH + 10,
      active: false,
    }),
    node("btn_select", { width: SLOT_WIDTH, height: SLOT_WIDTH, components: [pressable()] }),
  ]);
}

/** Size of a cell in the list: a tile with a progress bar below it. */
const CELL_SIZE = { width: TILE_WIDTH, height: TILE_WIDTH + 38 };

/** A glow behind a tile. */
export const halo = (name: string) =>
  nineSlice(name, `${KIT_FOLDER}chosen`, { width: TILE_WIDTH + 16, height: TILE_WIDTH + 16 });

/** An item that the player can wear: its tile, the number of copies, and a button to equip or unequip it. */
export function wearableCell(name: string): NodeData {
  return node(name, CELL_SIZE, [
    node("tile", { top: 0, ...TILE_SIZE, components: [pressable()] }, [
      halo("worn"),
      node("icon", TILE_SIZE),
    ]),
    bar("copies", { bottom: 2, width: TILE_WIDTH - 2, height: 32, color: "blue", text: "" }),
    sprite("raise", `${KIT_FOLDER}up`, { left: -4, bottom: 2, width: 30, height: 34 }),
    node("btn_equip", { x: 38, y: -16, width: 52, height: 52, components: [pressable(0.9)] }, [
      sprite("up", `${KIT_FOLDER}plus`, { width: 44, height: 44 }),
      sprite("down", `${KIT_FOLDER}minus`, { width: 44, height: 44 }),
    ]),
  ]);
}

const ROW_WIDTH = 5 * CELL_SIZE.width + 4 * GAP;
/** A row of a list, for five items. */
const itemRow = (name: string) =>
  node(name, {
    width: ROW_WIDTH,
    height: CELL_SIZE.height,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
  });

const PAGE_SIZE = { width: 720, height: 880 };
const SHELF_SIZE = { width: 704, height: 186 };
const LIST_MARGINS = { top: SHELF_SIZE.height + 34, bottom: 136 };

/** Position and size of the two buttons at the bottom of a `wornPage`. */
export const wornButton = (side: -1 | 1) => ({
  width: 318,
  height: 88,
  size: 32,
  x: side * 165,
  bottom: 36,
  pinned: true,
});

/** Slots side by side, on the shelf of a `wornPage`. */
export const slotRow = (name: string, slots: string[], options: NodeOptions = {}) =>
  node(
    name,
    {
      top: 62,
      pinned: true,
      width: SHELF_SIZE.width - 40,
      height: SLOT_WIDTH,
      components: [rowLayout(10)],
      ...options,
    },
    slots.map(wornSlot),
  );

/**
 * A page as high as the screen allows: the `shelf` with the worn items, above a list of all items. `cellName` is
 * the name of the list's cells.
 */
export function wornPage(
  name: string,
  title: string,
  shelf: NodeData[],
  extraNodes: NodeData[],
  cellName: string,
) {
  return node(name, { ...PAGE_SIZE, components: [fill()] }, [
    panel("board", { top: SHELF_SIZE.height + 6, bottom: 8, pinned: true, width: SHELF_SIZE.width }),
    inner("inner", { ...LIST_MARGINS, pinned: true, width: 652 }),
    panel("shelf", { ...SHELF_SIZE, top: 0, pinned: true }, [
      label("title:lab", title, "heading", { left: 34, top: 18, width: 190 }),
    ]),
    node("layout", { x: 106, top: 20, pinned: true, width: 426, height: 36, components: [rightAlignedRow] }, [
      label("bonus:lab", "i18n_99", "quiet"),
      label("prop:lab", "i18n_115", "gain"),
    ]),
    ...shelf,
    table("common_table_view", itemRow(cellName), {
      ...LIST_MARGINS,
      pinned: true,
      width: ROW_WIDTH + 20,
      height: PAGE_SIZE.height - LIST_MARGINS.top - LIST_MARGINS.bottom,
    }),
    chosenItem,
    ...extraNodes,
    button("cancel_btn", "red", "i18n_136", { ...wornButton(1), x: 0 }),
  ]);
}

const rightAlignedRow = part("Layout", { type: "row", spacing: 8, alignX: "right" });

/** The item for which the player is choosing a slot. */
const chosenItem = node("select_item", { ...TILE_SIZE, active: false }, [
  sprite("arrow", "images/icon/arrow_up", { y: 112, width: 72, height: 72 }),
  label("hint:lab", "i18n_31090002", "strong", { y: -96, width: 560 }),
]);
