import type { GlyphPages } from "./glyphs";
import type { Paintings } from "./paintings";

/** Objects that all painters share. `startRenderer` sets them before the first painter draws. */
export const painterContext = {} as {
  paintings: Paintings;
  glyphs: GlyphPages;
};
