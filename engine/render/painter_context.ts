import type { GlyphPages } from "./glyphs";
import type { Paintings } from "./paintings";

/** Shared by all painters. The stage fills it before the first of them draws. */
export const painterContext = {} as {
  paintings: Paintings;
  glyphs: GlyphPages;
};
