import type { Color } from "#engine/color";
import { sprite } from "#kit/build";

/** Fills the corners between the blocks, so that nobody sees through; a little larger, so that no seam is left. */
export const ground = (color: Color) =>
  sprite("ground", "images/kit/white", { width: 81, height: 81, color });
