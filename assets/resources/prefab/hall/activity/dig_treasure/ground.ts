import type { Color } from "#engine/color";
import { sprite } from "#kit/build";

/** Fills the corners between the blocks. A little larger than a block, so that no gap is left. */
export const ground = (color: Color) =>
  sprite("ground", "images/kit/white", { width: 81, height: 81, color });
