import { node, sprite } from "#kit/build";
import { panel } from "#kit/panels";

/** Size of the panel behind a page's list. */
export const BOARD_SIZE = { width: 712, height: 680 };
/** Height of the scenery above the panel. It also fits on the smallest screen. */
const SCENERY_HEIGHT = 240;

type ThemeImage = [path: string, x: number, width: number, height: number];

/** The panel, with images of the page's theme on its upper edge. */
export const themedBoard = (images: readonly ThemeImage[]) =>
  panel("bg", { ...BOARD_SIZE, bottom: 0, pinned: true }, [
    node(
      "scenery",
      { top: -SCENERY_HEIGHT, pinned: true, width: BOARD_SIZE.width, height: SCENERY_HEIGHT },
      images.map(([path, x, width, height], i) =>
        sprite(`figure${i + 1}`, path, { x, bottom: 0, width, height }),
      ),
    ),
  ]);
