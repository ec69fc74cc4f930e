import { node, sprite } from "#kit/build";
import { panel } from "#kit/panels";

/** Below the list of a page. */
export const BOARD = { width: 712, height: 680 };
/** What it leaves free above it, on the smallest screen. */
const STAGE = 240;

type Figure = [path: string, x: number, width: number, height: number];

/** The board, and pictures of the page's own theme, which stand on its upper edge. */
export const board = (figures: readonly Figure[]) =>
  panel("bg", { ...BOARD, bottom: 0, stays: true }, [
    node(
      "scenery",
      { top: -STAGE, stays: true, width: BOARD.width, height: STAGE },
      figures.map(([path, x, width, height], i) =>
        sprite(`figure${i + 1}`, path, { x, bottom: 0, width, height }),
      ),
    ),
  ]);
