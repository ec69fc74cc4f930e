/** Connected tiles with the same ground. */
export interface Area {
  ground: number;
  /** Alternating x and y coordinates, in tiles from the lower left corner of the map. */
  outline: number[];
}

type MapPoint = readonly [x: number, y: number];
/** Index of the area that each tile belongs to, row by row from the bottom. */
type Labels = readonly (readonly number[])[];

/** Maximum random offset of a corner between tiles, so that coasts don't look drawn with a ruler. */
const CORNER_JITTER = 0.16;
/** Positions on the curve at a corner that become points of the outline. */
const CURVE_STEPS = [0.25, 0.5, 0.75];
/** Number of tiles by which the ground extends beyond the map. */
const BORDER_TILES = 8;

/** Pseudo-random number from 0 up to 1, always the same for the same position. */
export function getRandomAt(x: number, y: number, salt = 0) {
  const value = Math.sin(x * 127.1 + y * 311.7 + salt * 74.7) * 43_758.5453;
  return value - Math.floor(value);
}

/**
 * Returns the areas of a map, with rounded outlines and no gaps between them. `grounds` has the ground of
 * each tile, row by row from the bottom. An area inside another comes after it.
 */
export function createAreas(grounds: readonly (readonly number[])[]): Area[] {
  const labels = grounds.map((row) => row.map(() => -1));
  const areas: Area[] = [];
  const firstTiles: MapPoint[] = [];
  for (const [y, row] of grounds.entries())
    for (const [x, ground] of row.entries()) {
      if (labels[y][x] >= 0) continue;
      labelArea(grounds, labels, [x, y], firstTiles.length);
      firstTiles.push([x, y]);
      areas.push({ ground, outline: [] });
    }
  for (const [label, area] of areas.entries())
    area.outline = roundCorners(traceCorners(labels, label, firstTiles[label]), labels);
  return areas.sort((a, b) => measureArea(b.outline) - measureArea(a.outline));
}

function labelArea(
  grounds: readonly (readonly number[])[],
  labels: number[][],
  start: MapPoint,
  label: number,
) {
  const ground = grounds[start[1]][start[0]];
  const openPoints = [start];
  for (let next = openPoints.pop(); next; next = openPoints.pop()) {
    const [x, y] = next;
    if (grounds[y]?.[x] !== ground || labels[y][x] >= 0) continue;
    labels[y][x] = label;
    openPoints.push([x + 1, y], [x - 1, y], [x, y + 1], [x, y - 1]);
  }
}

/** Corners on the outer edge of an area, counterclockwise from the lower left of its first tile. */
function traceCorners(labels: Labels, label: number, [startX, startY]: MapPoint): MapPoint[] {
  const corners: MapPoint[] = [];
  let x = startX;
  let y = startY;
  let dx = 1;
  let dy = 0;
  const isOwn = (side: 1 | -1) =>
    labels[Math.floor(y + (dy + side * dx) / 2)]?.[Math.floor(x + (dx - side * dy) / 2)] === label;
  do {
    corners.push([x, y]);
    x += dx;
    y += dy;
    if (!isOwn(1)) [dx, dy] = [-dy, dx];
    else if (isOwn(-1)) [dx, dy] = [dy, -dx];
  } while (x !== startX || y !== startY);
  return corners;
}

function roundCorners(corners: readonly MapPoint[], labels: Labels): number[] {
  const outline: number[] = [];
  const points = corners.map((corner) => moveCorner(corner, labels));
  for (const [index, [x, y]] of points.entries()) {
    const [fromX, fromY] = getMiddle(points.at(index - 1) as MapPoint, [x, y]);
    const [toX, toY] = getMiddle([x, y], points[(index + 1) % points.length]);
    outline.push(fromX, fromY);
    if (isMeeting(corners[index], labels)) outline.push(x, y);
    else
      for (const cut of CURVE_STEPS) {
        const rest = 1 - cut;
        outline.push(
          rest * rest * fromX + 2 * rest * cut * x + cut * cut * toX,
          rest * rest * fromY + 2 * rest * cut * y + cut * cut * toY,
        );
      }
  }
  return outline;
}

const getMiddle = ([x, y]: MapPoint, [otherX, otherY]: MapPoint): MapPoint => [
  (x + otherX) / 2,
  (y + otherY) / 2,
];

function moveCorner([x, y]: MapPoint, labels: Labels): MapPoint {
  const shift = (value: number, end: number, salt: number) => {
    if (value === 0) return -BORDER_TILES;
    return value === end ? end + BORDER_TILES : value + CORNER_JITTER * (2 * getRandomAt(x, y, salt) - 1);
  };
  return [shift(x, labels[0].length, 1), shift(y, labels.length, 2)];
}

/**
 * Whether a corner is on the edge of the map, or more than two areas meet there, or one area touches itself
 * there. Such a corner isn't rounded, because that would leave a gap.
 */
function isMeeting([x, y]: MapPoint, labels: Labels) {
  const around = [labels[y - 1]?.[x - 1], labels[y - 1]?.[x], labels[y]?.[x], labels[y]?.[x - 1]];
  const [a, b, c, d] = around;
  return new Set(around).size > 2 || (a === c && b === d) || around.some((label) => label === undefined);
}

function measureArea(outline: readonly number[]) {
  let sum = 0;
  for (let i = 0; i < outline.length; i += 2) {
    const next = (i + 2) % outline.length;
    sum += outline[i] * outline[next + 1] - outline[next] * outline[i + 1];
  }
  return Math.abs(sum / 2);
}
