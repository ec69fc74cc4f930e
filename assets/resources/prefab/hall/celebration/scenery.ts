import type { NodeData } from "#engine/prefab";
import { node, part, sprite } from "#kit/build";

/** What the boards of the lists leave free above them, on the smallest screen. */
const STAGE = 240;

type Figure = [path: string, x: number, width: number, height: number];

/** Pictures of the page's own theme, which stand on the upper edge of its board. */
export const scenery = (board: { width: number; height: number }, figures: readonly Figure[]): NodeData =>
  node(
    "scenery",
    {
      y: (board.height + STAGE) / 2,
      width: board.width,
      height: STAGE,
      components: [part("Align", { top: -STAGE })],
    },
    figures.map(([path, x, width, height], i) =>
      sprite(`figure${i + 1}`, path, { x, bottom: 0, width, height }),
    ),
  );
