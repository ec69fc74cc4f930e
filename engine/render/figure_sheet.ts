import type { Figure } from "../figures/figure";
import type { Rect } from "../geometry";
import { parseSvg } from "../svg";
import type { Artwork, Piece } from "./artwork";

/** Space between parts, so that they don't bleed into each other when they are drawn smaller. */
const GAP = 3;

const star = parseSvg(
  `<svg><path d="M0 -11L3.5 -4.9L10.5 -3.4L5.7 1.9L6.5 8.9L0 6L-6.5 8.9L-5.7 1.9L-10.5 -3.4L-3.5 -4.9Z" fill="#FFD23E" stroke="#4A2718" stroke-width="8" stroke-linejoin="round"/><path d="M0 -11L3.5 -4.9L10.5 -3.4L5.7 1.9L6.5 8.9L0 6L-6.5 8.9L-5.7 1.9L-10.5 -3.4L-3.5 -4.9Z" fill="#FFD23E" stroke="#FFD23E" stroke-width="2" stroke-linejoin="round"/></svg>`,
);
export const STAR_SIZE = 32;

/** All parts of a figure on one texture, with a white copy at half the size for when the figure is hit. */
export class FigureSheet {
  readonly width: number;
  readonly height: number;
  /** Rectangle of each part, by index of the part. y points down from the upper left corner. */
  readonly cells: readonly (Rect | undefined)[];
  readonly starCell: Rect;
  /** y at which the white copy begins; undefined for figures without a part named "body", which have none. */
  readonly whiteTop: number | undefined;

  constructor(readonly figure: Figure) {
    const boxes = figure.parts.map(({ box }) => box);
    const { cells, width, height } = arrangeBoxes([
      ...boxes,
      { x: 0, y: 0, width: STAR_SIZE, height: STAR_SIZE },
    ]);
    this.starCell = cells[boxes.length] as Rect;
    this.cells = cells.slice(0, boxes.length);
    this.width = width;
    this.whiteTop = figure.findPart("body") ? height : undefined;
    this.height = this.whiteTop === undefined ? height : Math.ceil(height * 1.5);
  }

  createArtwork(isGray: boolean): Artwork {
    const { width, height, whiteTop, starCell } = this;
    const { parts, origin, art } = this.figure;
    const pieces: Piece[] = [];
    parts.forEach(({ box, art: element }, i) => {
      const cell = this.cells[i];
      if (!box || !cell) return;
      const x = cell.x - box.x - origin.x;
      const y = cell.y + box.y + box.height - origin.y;
      pieces.push({ file: art, element, x, y });
    });
    pieces.push({
      file: star,
      element: star,
      x: starCell.x + STAR_SIZE / 2,
      y: starCell.y + STAR_SIZE / 2,
    });
    return { width, height, pieces, whiteTop, gray: isGray, isDrawnSmaller: true };
  }
}

/** Arranges boxes in rows, the highest first. */
function arrangeBoxes(boxes: readonly (Rect | undefined)[]) {
  const sizes = boxes.map((box) => box && { width: box.width + GAP, height: box.height + GAP });
  const area = sizes.reduce((sum, size) => sum + (size ? size.width * size.height : 0), 0);
  const widest = Math.max(...sizes.map((size) => size?.width ?? 0));
  const maxWidth = Math.max(widest, Math.sqrt(area) * 1.1);
  const order = sizes.map((_, i) => i).sort((a, b) => (sizes[b]?.height ?? 0) - (sizes[a]?.height ?? 0));
  const cells: (Rect | undefined)[] = boxes.map(() => undefined);
  let x = GAP;
  let y = GAP;
  let rowHeight = 0;
  let width = 0;
  for (const i of order) {
    const size = sizes[i];
    const box = boxes[i];
    if (!size || !box) continue;
    if (x + size.width > maxWidth + GAP && x > GAP) [x, y, rowHeight] = [GAP, y + rowHeight, 0];
    cells[i] = { x, y, width: box.width, height: box.height };
    x += size.width;
    rowHeight = Math.max(rowHeight, size.height);
    width = Math.max(width, x);
  }
  return { cells, width: Math.ceil(width), height: Math.ceil(y + rowHeight) };
}

const sheets = new WeakMap<Figure, { key: string; sheet: FigureSheet }>();
let sheetCount = 0;

export function getFigureSheet(figure: Figure) {
  let cachedSheet = sheets.get(figure);
  if (!cachedSheet) {
    cachedSheet = { key: `figure ${++sheetCount} ${figure.path}`, sheet: new FigureSheet(figure) };
    sheets.set(figure, cachedSheet);
  }
  return cachedSheet;
}
