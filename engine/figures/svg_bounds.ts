import { identity, type Matrix, multiply, type Rect, transformPoint } from "../geometry";
import { parseNumbers, parseTransform, type SvgElement } from "../svg";

/** Left, top, right and bottom edge of the area covered so far. */
type Box = [number, number, number, number];

/** Returns the rectangle that an element covers, with its stroke, in the image's own coordinates (y down). */
export function measureBounds(element: SvgElement, elementsById: Map<string, SvgElement>): Rect | undefined {
  const box = measureElement(element, identity, {}, elementsById);
  return box && { x: box[0], y: box[1], width: box[2] - box[0], height: box[3] - box[1] };
}

interface StrokeStyle {
  stroke?: string;
  width?: number;
}

function measureElement(
  element: SvgElement,
  outer: Matrix,
  outerStroke: StrokeStyle,
  elementsById: Map<string, SvgElement>,
): Box | undefined {
  const { attributes, tag } = element;
  if (tag === "clipPath") return undefined;
  const ownMatrix = parseTransform(attributes.transform);
  const matrix = ownMatrix ? multiply(outer, ownMatrix) : outer;
  const strokeStyle: StrokeStyle = {
    stroke: attributes.stroke ?? outerStroke.stroke,
    width: Number(attributes["stroke-width"] ?? outerStroke.width ?? 1),
  };
  const target = tag === "use" ? elementsById.get((attributes.href ?? "").slice(1)) : undefined;
  const inside = target ? [target] : element.children;
  const halfStroke = strokeStyle.stroke && strokeStyle.stroke !== "none" ? (strokeStyle.width ?? 1) / 2 : 0;
  let box = getBoxAround(getOutlinePoints(element), matrix, halfStroke);
  for (const child of inside) box = unite(box, measureElement(child, matrix, strokeStyle, elementsById));
  const clip = elementsById.get((attributes["clip-path"] ?? "").replace(/^url\(#|\)$/g, ""));
  if (!clip || !box) return box;
  let clipBox: Box | undefined;
  for (const child of clip.children)
    clipBox = unite(clipBox, measureElement(child, matrix, {}, elementsById));
  return clipBox && intersect(box, clipBox);
}

function unite(a: Box | undefined, b: Box | undefined): Box | undefined {
  if (!a || !b) return a ?? b;
  return [Math.min(a[0], b[0]), Math.min(a[1], b[1]), Math.max(a[2], b[2]), Math.max(a[3], b[3])];
}

function intersect(a: Box, b: Box): Box | undefined {
  const box: Box = [Math.max(a[0], b[0]), Math.max(a[1], b[1]), Math.min(a[2], b[2]), Math.min(a[3], b[3])];
  return box[0] < box[2] && box[1] < box[3] ? box : undefined;
}

function getBoxAround(points: number[], matrix: Matrix, halfStroke: number): Box | undefined {
  if (points.length === 0) return undefined;
  const box: Box = [Infinity, Infinity, -Infinity, -Infinity];
  for (let i = 0; i < points.length; i += 2) {
    const { x, y } = transformPoint(matrix, points[i], points[i + 1]);
    if (x < box[0]) box[0] = x;
    if (y < box[1]) box[1] = y;
    if (x > box[2]) box[2] = x;
    if (y > box[3]) box[3] = y;
  }
  const marginX = halfStroke * Math.hypot(matrix.a, matrix.c);
  const marginY = halfStroke * Math.hypot(matrix.b, matrix.d);
  return [box[0] - marginX, box[1] - marginY, box[2] + marginX, box[3] + marginY];
}

/** Returns points whose bounding box contains the shape. */
function getOutlinePoints({ tag, attributes }: SvgElement): number[] {
  if (tag === "path") return getPathPoints(attributes.d ?? "");
  const readNumber = (name: string) => Number(attributes[name] ?? 0);
  const getCorners = (x: number, y: number, width: number, height: number) => [
    ...[x, y, x + width, y],
    ...[x, y + height, x + width, y + height],
  ];
  if (tag === "rect")
    return getCorners(readNumber("x"), readNumber("y"), readNumber("width"), readNumber("height"));
  const [rx, ry] =
    tag === "circle" ? [readNumber("r"), readNumber("r")] : [readNumber("rx"), readNumber("ry")];
  if (tag === "circle" || tag === "ellipse")
    return getCorners(readNumber("cx") - rx, readNumber("cy") - ry, 2 * rx, 2 * ry);
  return [];
}

/** Number of parameters of each path command. */
const PARAMETER_COUNTS: Record<string, number> = {
  m: 2,
  l: 2,
  t: 2,
  h: 1,
  v: 1,
  q: 4,
  s: 4,
  c: 6,
  a: 7,
  z: 0,
};

function getPathPoints(text: string): number[] {
  const points: number[] = [];
  let x = 0;
  let y = 0;
  let startX = 0;
  let startY = 0;
  for (const [, letter, operands] of text.matchAll(/([a-z])([^a-z]*)/gi)) {
    const command = letter.toLowerCase();
    const isRelative = letter === command;
    if (command === "z") [x, y] = [startX, startY];
    const values = command === "a" ? parseArcs(operands) : parseNumbers(operands);
    const size = PARAMETER_COUNTS[command] ?? 0;
    for (let i = 0; size > 0 && i + size <= values.length; i += size) {
      const [left, top] = isRelative ? [x, y] : [0, 0];
      if (command === "h") x = left + values[i];
      else if (command === "v") y = top + values[i];
      else if (command === "a") {
        const toX = left + values[i + 5];
        const toY = top + values[i + 6];
        points.push(...getArcPoints(x, y, toX, toY, values.slice(i, i + 5)));
        [x, y] = [toX, toY];
      } else {
        for (let n = 0; n < size; n += 2) points.push(left + values[i + n], top + values[i + n + 1]);
        [x, y] = points.slice(-2);
      }
      points.push(x, y);
      if (command === "m" && i === 0) [startX, startY] = [x, y];
    }
  }
  return points;
}

/** Reads the parameters of an arc. Its two flags may be written without a space before the next number. */
function parseArcs(text: string) {
  const numberPattern = String.raw`[+-]?(?:\d+\.?\d*|\.\d+)[\s,]*`;
  const arc = new RegExp(`((?:${numberPattern}){3})([01])[\\s,]*([01])[\\s,]*((?:${numberPattern}){2})`, "g");
  return parseNumbers(text.replace(arc, "$1 $2 $3 $4 "));
}

/**
 * Returns points around both ends of an arc, as far away as the arc rises above its chord. An ellipse counts
 * as a circle with its larger radius.
 */
function getArcPoints(x: number, y: number, toX: number, toY: number, [rx, ry, , large]: number[]) {
  const half = Math.hypot(toX - x, toY - y) / 2;
  const radius = Math.max(rx, ry, half);
  const rise = Math.sqrt(radius * radius - half * half);
  const reach = large ? radius + rise : radius - rise;
  const points: number[] = [];
  for (const [px, py] of [
    [x, y],
    [toX, toY],
  ])
    points.push(px - reach, py - reach, px + reach, py + reach);
  return points;
}
