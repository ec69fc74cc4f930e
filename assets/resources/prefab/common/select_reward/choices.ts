import { label, nineSlice, node, part } from "#kit/build";
import { TILE_SIZE, TILE_WIDTH } from "#kit/items";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";

const CELL_WIDTH = TILE_WIDTH + 16;
/** Size of the list, wide enough for four rewards. */
export const LIST_SIZE = { width: 4 * CELL_WIDTH + 44, height: CELL_WIDTH + 28 };

/** A reward that can be selected. */
export const choice = (name: string) =>
  node(name, { width: CELL_WIDTH, height: CELL_WIDTH }, [
    node("reward", TILE_SIZE),
    nineSlice("owned", "images/kit/dark", { width: TILE_WIDTH - 8, height: 30, y: 38, active: false }, [
      label("text:lab", "i18n_270", outlined(18), { width: TILE_WIDTH - 14, height: 28 }),
    ]),
    nineSlice("chosen", "images/kit/chosen", {
      width: CELL_WIDTH + 4,
      height: CELL_WIDTH + 4,
      active: false,
    }),
  ]);

export const choiceList = (name: string) =>
  scrollArea(name, {
    ...LIST_SIZE,
    horizontal: true,
    layout: part("Layout", { type: "row", spacing: 8, padding: [10, 0, 10, 0], fits: true, alignX: "left" }),
  });

/** Name of the selected reward, below the list that begins at `top`. */
export const chosenName = (top: number) =>
  label("chosen_name:lab", "", "strong", { top: top + LIST_SIZE.height + 6, width: 560, height: 44 });
