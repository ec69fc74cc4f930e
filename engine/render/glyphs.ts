import { downloadQueue } from "../download_queue";
import { host } from "../host";
import { isEmoji } from "../text_layout";
import type { TextStyle } from "../widgets/label";
import { density } from "./density";
import { findFontFile, getChineseFontFiles } from "./font_files";
import { GlyphPage, PAGE_SIZE } from "./glyph_page";

const FONT_FAMILY = "Fredoka";
const FIRST_CHINESE_CHARACTER = "\u2e80";

/**
 * A letter on its texture. Positions are relative to the pen on the baseline, in design units, with y
 * pointing down.
 */
export interface Glyph {
  page: GlyphPage;
  left: number;
  top: number;
  right: number;
  bottom: number;
  u0: number;
  v0: number;
  u1: number;
  v1: number;
}

/**
 * The letters of one style, painted when a text first needs them. The letters themselves (faces) and their
 * outlines are separate sets.
 */
export class GlyphSet {
  private readonly glyphs = new Map<string, Glyph | undefined>();

  constructor(
    private readonly glyphPages: GlyphPages,
    private readonly size: number,
    private readonly weight: number,
    /**
     * Width of the outline, and how far below the letter it is repeated (the lip), in design units. Undefined
     * for faces.
     */
    private readonly outline?: { width: number; lip: number },
  ) {}

  /**
   * Returns undefined for a space, for the outline of an emoji, and for a letter whose font is still loading.
   */
  get(letter: string): Glyph | undefined {
    if (this.glyphs.has(letter)) return this.glyphs.get(letter);
    const font = this.getFont();
    if (!this.glyphPages.isLoaded(font, letter)) return undefined;
    const glyph = isEmoji(letter) ? this.paintEmoji(letter) : this.paint(font, letter);
    this.glyphs.set(letter, glyph);
    return glyph;
  }

  private getFont(scale = 1) {
    return `${this.weight} ${this.size * getLetterScale() * scale}px ${FONT_FAMILY}`;
  }

  /**
   * Paints an emoji. The width of emojis differs between systems, so wide ones are scaled down to the font
   * size, which is the width that the layout reserves.
   */
  private paintEmoji(emoji: string) {
    if (this.outline) return undefined;
    const { width } = this.glyphPages.measure(this.getFont(), emoji);
    return this.paint(this.getFont(Math.min(1, (this.size * getLetterScale()) / width)), emoji, true);
  }

  private paint(font: string, letter: string, isColored = false): Glyph | undefined {
    const zoom = getLetterScale();
    const measure = this.glyphPages.measure(font, letter);
    const margin = (this.outline?.width ?? 0) * zoom;
    const lip = (this.outline?.lip ?? 0) * zoom;
    const left = Math.floor(-measure.actualBoundingBoxLeft - margin) - 1;
    const top = Math.floor(-measure.actualBoundingBoxAscent - margin) - 1;
    const width = Math.ceil(measure.actualBoundingBoxRight + margin) + 1 - left;
    const height = Math.ceil(measure.actualBoundingBoxDescent + margin + lip) + 1 - top;
    if (measure.actualBoundingBoxRight + measure.actualBoundingBoxLeft <= 0) return undefined;
    const { page, x, y } = this.glyphPages.allocate(width, height, isColored);
    const { context } = page;
    context.font = font;
    context.fillStyle = context.strokeStyle = "#fff";
    context.lineJoin = "round";
    context.lineWidth = margin * 2;
    for (const down of lip > 0 ? [lip, 0] : [0]) {
      if (margin > 0) context.strokeText(letter, x - left, y - top + down);
      context.fillText(letter, x - left, y - top + down);
    }
    return {
      page,
      left: left / zoom,
      top: top / zoom,
      right: (left + width) / zoom,
      bottom: (top + height) / zoom,
      u0: x / PAGE_SIZE,
      v0: y / PAGE_SIZE,
      u1: (x + width) / PAGE_SIZE,
      v1: (y + height) / PAGE_SIZE,
    };
  }
}

/**
 * Textures with all letters that texts have needed. Letters are painted in white, and colored when they are
 * drawn. Only emojis are painted in their own colors.
 */
export class GlyphPages {
  /** Set when a letter wasn't available yet. */
  hasMissingLetters = false;
  private pages: GlyphPage[] = [];
  private readonly setsByKey = new Map<string, GlyphSet>();
  private readonly loadedFonts = new Set<string>();
  private readonly requestedFonts = new Set<string>();
  private readonly pendingRedraws = new Set<() => void>();

  getFaces({ size, weight }: TextStyle): GlyphSet {
    return this.getSet(`${size} ${weight}`, () => new GlyphSet(this, size, weight));
  }

  getOutlines({ size, weight, outlineWidth = 3, lip = 0 }: TextStyle): GlyphSet {
    const outline = { width: outlineWidth, lip: lip * size };
    return this.getSet(
      `${size} ${weight} ${outlineWidth} ${lip}`,
      () => new GlyphSet(this, size, weight, outline),
    );
  }

  /** Calls `redraw` once, when the next font file has loaded or failed to load. */
  whenLoaded(redraw: () => void) {
    this.pendingRedraws.add(redraw);
  }

  /** Uploads new letters to the graphics card. */
  upload() {
    for (const page of this.pages) page.upload();
  }

  /**
   * Drops all letters, so that they are painted again after the resolution has changed or the graphics card
   * has lost them.
   */
  clear() {
    for (const page of this.pages) page.texture.destroy(true);
    this.pages = [];
    this.setsByKey.clear();
  }

  /** @internal */
  isLoaded(font: string, letter: string) {
    // Identify the file by the letter, because each font is split into several files.
    const fontKey = `${font.slice(0, 3)} ${(letter.codePointAt(0) ?? 0) < 0x100 ? "" : letter}`;
    if (this.loadedFonts.has(fontKey)) return true;
    if (document.fonts.check(font, letter)) {
      this.loadedFonts.add(fontKey);
      return true;
    }
    this.hasMissingLetters = true;
    // Request the font only once for each letter. Otherwise, a text that changes several times a second would
    // request it each time.
    if (this.requestedFonts.has(fontKey)) return false;
    this.requestedFonts.add(fontKey);
    const settle = () => {
      // Also mark a font that failed to load, because it must not hide its texts.
      this.loadedFonts.add(fontKey);
      for (const redraw of this.pendingRedraws) redraw();
      this.pendingRedraws.clear();
    };
    const load = () => document.fonts.load(font, letter);
    const file = letter >= FIRST_CHINESE_CHARACTER ? findFontFile(letter) : undefined;
    if (!file) load().then(settle, settle);
    else if (isUsedByTexts(file)) load().then(settle, settle).then(prefetchChineseFonts);
    // Download the file in the background, because the texts in the game's language don't need it. It can
    // have up to 200 kB.
    else downloadQueue.prefetch(file).then(load).then(settle, settle);
    return false;
  }

  /** @internal */
  measure(font: string, letter: string) {
    const { context } = this.getPage(false);
    context.font = font;
    return context.measureText(letter);
  }

  /** @internal */
  allocate(width: number, height: number, isColored: boolean) {
    const page = this.getPage(isColored);
    const position = page.allocate(width, height);
    if (position) return { page, ...position };
    const next = this.addPage(isColored);
    return { page: next, ...(next.allocate(width, height) ?? { x: 0, y: 0 }) };
  }

  private getPage(isColored: boolean) {
    return this.pages.findLast((page) => page.isColored === isColored) ?? this.addPage(isColored);
  }

  private addPage(isColored: boolean) {
    const page = new GlyphPage(isColored);
    this.pages.push(page);
    return page;
  }

  private getSet(key: string, create: () => GlyphSet) {
    let set = this.setsByKey.get(key);
    if (!set) {
      set = create();
      this.setsByKey.set(key, set);
    }
    return set;
  }
}

/** Whether the game's texts need this file. Traditional Chinese shares some characters with simplified. */
const isUsedByTexts = (file: string) =>
  ["marks", ...(host.language.startsWith("zh") ? ["zh", host.language] : [])].some((texts) =>
    getChineseFontFiles(texts).has(file),
  );

/** Prefetches the font files for the texts of later screens. */
function prefetchChineseFonts() {
  for (const file of getChineseFontFiles(host.language)) void downloadQueue.prefetch(file);
}

/**
 * Returns the number of pixels per unit at which letters are painted. On a screen with a low resolution, this
 * is more than the screen's, because letters can be placed between pixels and must still look sharp.
 */
function getLetterScale() {
  return Math.max(density.pixelsPerUnit, Math.min(density.pixelsPerUnit * 1.5, 2));
}
