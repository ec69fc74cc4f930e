import { node, part, sliced } from "#kit/build";
import { TILE } from "#kit/items";
import { scrollArea } from "#kit/windows";

const CELL = TILE + 16;
/** Four rewards fill it. */
export const LIST = { width: 4 * CELL + 44, height: CELL + 28 };

/** A reward that can be chosen. */
export const choice = (name: string) =>
  node(name, { width: CELL, height: CELL }, [
    node("reward", { width: TILE, height: TILE }),
    sliced("chosen", "images/kit/chosen", { width: CELL + 4, height: CELL + 4, active: false }),
  ]);

export const choiceList = (name: string) =>
  scrollArea(name, {
    ...LIST,
    horizontal: true,
    layout: part("Layout", { type: "row", spacing: 8, padding: [10, 0, 10, 0], fits: true, alignX: "left" }),
  });
