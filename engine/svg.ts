import { identity, type Matrix, multiply } from "./geometry";

/**
 * An element of an SVG file. Texts between its tags are dropped, because the game's images consist of plain
 * shapes.
 */
export interface SvgElement {
  tag: string;
  attributes: Record<string, string>;
  children: SvgElement[];
}

const TAG_PATTERN = /<(\/?)([\w:-]+)((?:\s+[\w:-]+\s*=\s*(?:"[^"]*"|'[^']*'))*)\s*(\/?)>/g;
const ATTRIBUTE_PATTERN = /([\w:-]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;

/** Parses an SVG file without a browser. Fails if the text contains no image. */
export function parseSvg(text: string): SvgElement {
  const top: SvgElement = { tag: "", attributes: {}, children: [] };
  const openElements = [top];
  for (const [, closing, tag, attributeText, closingSlash] of text
    .replace(/<!--[\s\S]*?-->/g, "")
    .matchAll(TAG_PATTERN)) {
    if (closing) {
      if (openElements.length > 1) openElements.pop();
      continue;
    }
    const element: SvgElement = { tag, attributes: parseAttributes(attributeText), children: [] };
    openElements[openElements.length - 1].children.push(element);
    if (!closingSlash) openElements.push(element);
  }
  const root = top.children.find((element) => element.tag === "svg");
  if (!root) throw new Error("no <svg> element in the file");
  return root;
}

function parseAttributes(text: string) {
  const attributes: Record<string, string> = {};
  for (const [, name, double, single] of text.matchAll(ATTRIBUTE_PATTERN))
    attributes[name] = double ?? single;
  return attributes;
}

const NUMBER_PATTERN = /[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?/gi;

export function parseNumbers(text: string | undefined): number[] {
  return text ? (text.match(NUMBER_PATTERN) ?? []).map(Number) : [];
}

/** Returns the left edge, top edge, width and height of an image's visible area. */
export function getViewBox({ attributes }: SvgElement): [number, number, number, number] {
  const box = parseNumbers(attributes.viewBox);
  if (box.length === 4) return box as [number, number, number, number];
  return [0, 0, Number.parseFloat(attributes.width) || 100, Number.parseFloat(attributes.height) || 100];
}

/** Returns the elements that have an ID, by ID, so that references can be resolved. */
export function collectElementsById(root: SvgElement, found = new Map<string, SvgElement>()) {
  for (const child of root.children) {
    if (child.attributes.id) found.set(child.attributes.id, child);
    collectElementsById(child, found);
  }
  return found;
}

export function parseTransform(text: string | undefined): Matrix | undefined {
  if (!text) return undefined;
  let matrix: Matrix = identity;
  for (const [, kind, values] of text.matchAll(/(\w+)\s*\(([^)]*)\)/g))
    matrix = multiply(matrix, createTransform(kind, parseNumbers(values)));
  return matrix;
}

function createTransform(kind: string, [a = 0, b, c = 0, d = 1, tx = 0, ty = 0]: number[]): Matrix {
  if (kind === "translate") return { ...identity, tx: a, ty: b ?? 0 };
  if (kind === "scale") return { ...identity, a, d: b ?? a };
  if (kind === "matrix") return { a, b: b ?? 0, c, d, tx, ty };
  if (kind !== "rotate") return identity;
  const cos = Math.cos((a * Math.PI) / 180);
  const sin = Math.sin((a * Math.PI) / 180);
  const x = b ?? 0;
  const y = c;
  return { a: cos, b: sin, c: -sin, d: cos, tx: x - cos * x + sin * y, ty: y - sin * x - cos * y };
}
