import type { Texture } from "pixi.js";
import type { Figure } from "../figures/figure";
import { Rig, VALUES_PER_MATRIX } from "../figures/rig";
import type { Rect } from "../geometry";
import type { Skeleton } from "../widgets/skeleton";
import { type FigureSheet, getFigureSheet, STAR_SIZE } from "./figure_sheet";
import { PaintedPainter } from "./painted_painter";
import { registerPainter } from "./painter";
import { Quads } from "./quads";

/**
 * Draws all parts of a figure from one texture. They are a single set of quads, unless their opacity differs.
 */
class SkeletonPainter extends PaintedPainter<Skeleton> {
  private figure: Figure | undefined;
  private rig!: Rig;
  private sheet!: FigureSheet;
  private readonly quads: Quads[] = [];

  draw() {
    const { data, tracks, clock } = this.visual;
    for (const quads of this.quads) quads.clear();
    this.drawnQuads = this.quads;
    if (!data) return this.suspend();
    const texture = this.getFigureTexture(data);
    if (!texture) return;
    this.rig.pose(tracks, clock);
    this.fillAllQuads(texture);
  }

  private getFigureTexture(figure: Figure) {
    const { key, sheet } = getFigureSheet(figure);
    if (figure !== this.figure) {
      this.figure = figure;
      this.rig = new Rig(figure);
      this.sheet = sheet;
    }
    const { gray } = this.visual;
    return this.getTexture(gray ? `${key} grey` : key, async () => sheet.createArtwork(gray));
  }

  /** Draws parts of the same opacity together, which is nearly always all of them. */
  private fillAllQuads(texture: Texture) {
    const { alphas, stars } = this.rig;
    const visibleCells: number[] = [];
    for (let i = 0; i < alphas.length; i++) if (alphas[i] > 0 && this.sheet.cells[i]) visibleCells.push(i);
    let set = 0;
    for (let start = 0; start < visibleCells.length; set++) {
      const opacity = alphas[visibleCells[start]];
      let end = start;
      while (end < visibleCells.length && alphas[visibleCells[end]] === opacity) end++;
      const isLast = end === visibleCells.length;
      const quads = this.getQuads(set);
      quads.reset(texture, end - start + (isLast ? stars.length : 0));
      quads.setColor(this.visual.color, opacity);
      for (let i = start; i < end; i++) this.fillQuad(quads, i - start, visibleCells[i]);
      if (isLast) this.layOutStars(quads, end - start);
      start = end;
    }
  }

  private getQuads(index: number) {
    this.quads[index] ??= new Quads(this.view);
    return this.quads[index];
  }

  private fillQuad(quads: Quads, at: number, part: number) {
    const { box } = this.rig.figure.parts[part];
    const cell = this.sheet.cells[part];
    if (!box || !cell) return;
    const { transforms } = this.rig;
    const from = part * VALUES_PER_MATRIX;
    const a = transforms[from];
    const b = transforms[from + 1];
    const c = transforms[from + 2];
    const d = transforms[from + 3];
    const tx = transforms[from + 4];
    const ty = transforms[from + 5];
    const { u0, v0, u1, v1 } = this.getTextureArea(cell);
    const right = box.x + box.width;
    const top = box.y + box.height;
    const setCorner = (which: 0 | 1 | 2 | 3, x: number, y: number, u: number, v: number) =>
      quads.setCorner(at, which, a * x + c * y + tx, -(b * x + d * y + ty), u, v);
    setCorner(0, box.x, top, u0, v0);
    setCorner(1, right, top, u1, v0);
    setCorner(2, right, box.y, u1, v1);
    setCorner(3, box.x, box.y, u0, v1);
  }

  private layOutStars(quads: Quads, from: number) {
    const { u0, v0, u1, v1 } = this.getTextureArea(this.sheet.starCell);
    this.rig.stars.forEach(({ x, y, size }, i) => {
      const half = (size * STAR_SIZE) / 2;
      quads.setBox(from + i, x - half, -y - half, x + half, half - y, u0, v0, u1, v1);
    });
  }

  private getTextureArea({ x, y, width, height }: Rect) {
    const { sheet } = this;
    const isWhite = this.rig.isWhite && this.visual.flashes && sheet.whiteTop !== undefined;
    const scale = isWhite ? 0.5 : 1;
    const down = isWhite ? (sheet.whiteTop ?? 0) : 0;
    return {
      u0: (x * scale) / sheet.width,
      v0: (y * scale + down) / sheet.height,
      u1: ((x + width) * scale) / sheet.width,
      v1: ((y + height) * scale + down) / sheet.height,
    };
  }
}

registerPainter("skeleton", SkeletonPainter);
