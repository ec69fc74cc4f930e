import type { GlyphPages } from "./glyphs";
import type { Paintings } from "./paintings";

/** What all painters share; the stage sets it up before the first of them works. */
export const studio = {} as {
  paintings: Paintings;
  glyphs: GlyphPages;
};
