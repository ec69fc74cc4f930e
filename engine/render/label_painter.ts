import { type Color, getAlpha, toColor } from "../color";
import { measureTextWidth } from "../text_layout";
import { splitGraphemes } from "../truncate_text";
import type { Label } from "../widgets/label";
import type { Glyph, GlyphSet } from "./glyphs";
import { Painter, registerPainter } from "./painter";
import { painterContext } from "./painter_context";
import { Quads } from "./quads";

/** Distance from the middle of a line down to its baseline, as a share of the font size. */
const BASELINE_OFFSET = 0.35;
const ALIGNMENT_SHARES = { top: 0, middle: 0.5, bottom: 1, left: 0, center: 0.5, right: 1 };

/** Letters that would look like another digit right after a number, as in "9.65I". They are drawn smaller. */
const DIGIT_LIKE_LETTERS = ["O", "I"];
const DIGIT_LIKE_SCALE = 0.75;

interface Letter {
  letter: string;
  x: number;
  y: number;
  scale: number;
}

class LabelPainter extends Painter<Label> {
  /** Outlines of the letters. They are drawn first, so that none covers the face of a neighboring letter. */
  private readonly outlines: Quads[] = [];
  private readonly faces: Quads[] = [];
  private readonly redraw = () => this.visual.redraw();

  draw() {
    const { style } = this.visual;
    const { glyphs } = painterContext;
    const letters = this.layOutLetters();
    glyphs.hasMissingLetters = false;
    if (style.outline) this.drawLetters(letters, this.outlines, glyphs.getOutlines(style), style.outline);
    else this.outlines.length = 0;
    this.drawLetters(letters, this.faces, glyphs.getFaces(style), style.color);
    if (glyphs.hasMissingLetters) glyphs.whenLoaded(this.redraw);
    this.drawnQuads = style.outline ? [...this.outlines, ...this.faces] : this.faces;
  }

  private drawLetters(letters: readonly Letter[], pieces: Quads[], set: GlyphSet, color: Color) {
    const glyphs = letters.map(({ letter }) => set.get(letter));
    // Collect the pages, because each needs its own quads. Nearly always one page holds all letters of a
    // text.
    const pages = new Set<Glyph["page"]>();
    for (const glyph of glyphs) if (glyph) pages.add(glyph.page);
    let nextIndex = 0;
    for (const page of pages) {
      pieces[nextIndex] ??= new Quads(this.view);
      const quads = pieces[nextIndex++];
      quads.reset(page.texture, glyphs.filter((glyph) => glyph?.page === page).length);
      quads.setColor(page.isColored ? toColor(255, 255, 255, getAlpha(color) * 255) : color);
      this.fillQuads(quads, letters, glyphs, page);
    }
    for (; nextIndex < pieces.length; nextIndex++) pieces[nextIndex].clear();
  }

  private fillQuads(
    quads: Quads,
    letters: readonly Letter[],
    glyphs: readonly (Glyph | undefined)[],
    page: Glyph["page"],
  ) {
    let at = 0;
    for (let i = 0; i < letters.length; i++) {
      const glyph = glyphs[i];
      if (glyph?.page !== page) continue;
      const { x, y } = letters[i];
      const scale = this.visual.fitScale * letters[i].scale;
      const { left, top, right, bottom, u0, v0, u1, v1 } = glyph;
      quads.setBox(
        at++,
        x + left * scale,
        y + top * scale,
        x + right * scale,
        y + bottom * scale,
        u0,
        v0,
        u1,
        v1,
      );
    }
  }

  /** Positions every letter as the layout measured it, with y pointing down. */
  private layOutLetters(): Letter[] {
    const { visual: label } = this;
    // Read the lines first, because a text may size its node while it is laid out.
    const { lines, fitScale, style, alignX, alignY } = label;
    const { box } = this.view.node;
    const measure = { fontSize: style.size * fitScale, weight: style.weight, spacing: style.spacing };
    const lineHeight = label.lineHeight * fitScale;
    const freeHeight = box.height - lines.length * lineHeight;
    let y =
      freeHeight * ALIGNMENT_SHARES[alignY] -
      box.y -
      box.height +
      lineHeight / 2 +
      measure.fontSize * BASELINE_OFFSET;
    const letters: Letter[] = [];
    for (const { text, width } of lines) {
      let x = box.x + (box.width - width) * ALIGNMENT_SHARES[alignX];
      let previous = "";
      for (const letter of splitGraphemes(text)) {
        const isMisleading = DIGIT_LIKE_LETTERS.includes(letter) && previous >= "0" && previous <= "9";
        letters.push({ letter, x, y, scale: isMisleading ? DIGIT_LIKE_SCALE : 1 });
        x += measureTextWidth(letter, measure);
        previous = letter;
      }
      y += lineHeight;
    }
    return letters;
  }
}

registerPainter("label", LabelPainter);
