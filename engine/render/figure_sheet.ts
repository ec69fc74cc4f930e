import type { Figure } from "../figures/figure";
import type { Rect } from "../geometry";
import { readSvg } from "../svg";
import type { Artwork, Context2D } from "./paintings";
import { greyed } from "./picture_artwork";
import { SvgPainter } from "./svg_painter";

/** Keeps neighbours apart when they are drawn smaller. */
const GAP = 3;

const star = readSvg(
  `<svg><path d="M0 -11L3.5 -4.9L10.5 -3.4L5.7 1.9L6.5 8.9L0 6L-6.5 8.9L-5.7 1.9L-10.5 -3.4L-3.5 -4.9Z" fill="#FFD23E" stroke="#4A2718" stroke-width="8" stroke-linejoin="round"/><path d="M0 -11L3.5 -4.9L10.5 -3.4L5.7 1.9L6.5 8.9L0 6L-6.5 8.9L-5.7 1.9L-10.5 -3.4L-3.5 -4.9Z" fill="#FFD23E" stroke="#FFD23E" stroke-width="2" stroke-linejoin="round"/></svg>`,
);
export const STAR_SIZE = 32;

/** All parts of a figure side by side, and once more in white at half the size, for the moment of a blow. */
export class FigureSheet {
  readonly width: number;
  readonly height: number;
  /** Where each part lies, y down from the upper left; by the place of the part. */
  readonly cells: readonly (Rect | undefined)[];
  readonly starCell: Rect;
  /** Where the white half begins, or nothing for figures that are never hit. */
  readonly whiteTop: number | undefined;

  constructor(readonly figure: Figure) {
    const boxes = figure.parts.map(({ box }) => box);
    const { cells, width, height } = pack([...boxes, { x: 0, y: 0, width: STAR_SIZE, height: STAR_SIZE }]);
    this.starCell = cells[boxes.length] as Rect;
    this.cells = cells.slice(0, boxes.length);
    this.width = width;
    this.whiteTop = figure.part("body") ? height : undefined;
    this.height = this.whiteTop === undefined ? height : Math.ceil(height * 1.5);
  }

  artwork(grey: boolean): Artwork {
    const { width, height } = this;
    const artwork: Artwork = {
      width,
      height,
      shrinks: true,
      draw: (context, scale) => this.draw(context, scale),
    };
    return grey ? greyed(artwork) : artwork;
  }

  private draw(context: Context2D, scale: number) {
    const { parts, origin, art } = this.figure;
    const painter = new SvgPainter(context, art);
    parts.forEach(({ box }, i) => {
      const cell = this.cells[i];
      if (!box || !cell) return;
      context.save();
      context.translate(cell.x - box.x - origin.x, cell.y + box.y + box.height - origin.y);
      painter.draw(parts[i].art);
      context.restore();
    });
    context.save();
    context.translate(this.starCell.x + STAR_SIZE / 2, this.starCell.y + STAR_SIZE / 2);
    new SvgPainter(context, star).draw(star);
    context.restore();
    if (this.whiteTop !== undefined) this.whiten(context, this.whiteTop, scale);
  }

  private whiten(context: Context2D, top: number, scale: number) {
    const { canvas } = context;
    context.drawImage(canvas, 0, 0, canvas.width, top * scale, 0, top, this.width / 2, top / 2);
    context.globalCompositeOperation = "source-atop";
    context.fillStyle = "#fff";
    context.fillRect(0, top, this.width, top);
    context.globalCompositeOperation = "source-over";
  }
}

/** Rows of boxes, the highest first. */
function pack(boxes: readonly (Rect | undefined)[]) {
  const sizes = boxes.map((box) => box && { width: box.width + GAP, height: box.height + GAP });
  const area = sizes.reduce((sum, size) => sum + (size ? size.width * size.height : 0), 0);
  const widest = Math.max(...sizes.map((size) => size?.width ?? 0));
  const limit = Math.max(widest, Math.sqrt(area) * 1.1);
  const order = sizes.map((_, i) => i).sort((a, b) => (sizes[b]?.height ?? 0) - (sizes[a]?.height ?? 0));
  const cells: (Rect | undefined)[] = boxes.map(() => undefined);
  let [x, y, row, width] = [GAP, GAP, 0, 0];
  for (const i of order) {
    const size = sizes[i];
    const box = boxes[i];
    if (!size || !box) continue;
    if (x + size.width > limit + GAP && x > GAP) [x, y, row] = [GAP, y + row, 0];
    cells[i] = { x, y, width: box.width, height: box.height };
    x += size.width;
    row = Math.max(row, size.height);
    width = Math.max(width, x);
  }
  return { cells, width: Math.ceil(width), height: Math.ceil(y + row) };
}

const sheets = new WeakMap<Figure, { key: string; sheet: FigureSheet }>();
let count = 0;

export function sheetOf(figure: Figure) {
  let known = sheets.get(figure);
  if (!known) {
    known = { key: `figure ${++count} ${figure.path}`, sheet: new FigureSheet(figure) };
    sheets.set(figure, known);
  }
  return known;
}
