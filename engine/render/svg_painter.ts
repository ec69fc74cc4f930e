import { toColor, toGray } from "../color";
import { collectElementsById, parseTransform, type SvgElement } from "../svg";

export type Canvas2D = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** Attributes that an element passes on to its children. */
const INHERITED_ATTRIBUTES = [
  "fill",
  "stroke",
  "stroke-width",
  "stroke-linejoin",
  "stroke-linecap",
  "fill-opacity",
  "stroke-opacity",
  "fill-rule",
  "paint-order",
] as const;
type PaintStyle = Partial<Record<(typeof INHERITED_ATTRIBUTES)[number], string>>;

const SUPPORTED_TAGS = new Set([
  "svg",
  "g",
  "path",
  "circle",
  "ellipse",
  "rect",
  "use",
  "clipPath",
  "defs",
  "title",
]);

/** Whether this painter supports every element of an image. If not, the browser draws it. */
export function canPaintSvg(element: SvgElement): boolean {
  return SUPPORTED_TAGS.has(element.tag) && element.children.every(canPaintSvg);
}

/** Whether any part of an element is clipped to a shape. */
export function isClipped({ attributes, children }: SvgElement): boolean {
  return attributes["clip-path"] !== undefined || children.some(isClipped);
}

/**
 * Draws SVG images directly on a canvas. Through an image element, the browser would create a document for
 * each image, which takes ten times as long and finishes some frames later.
 */
export class SvgPainter {
  private readonly elementsById: Map<string, SvgElement>;
  private readonly baseStyle: PaintStyle;

  constructor(
    private context: Canvas2D,
    readonly file: SvgElement,
    /** Size of the image on the canvas, in pixels. */
    private readonly size: { width: number; height: number },
    private readonly isGray = false,
  ) {
    this.elementsById = collectElementsById(file);
    this.baseStyle = readStyle(file.attributes, {});
  }

  /**
   * Draws an element with its children. Children with `display="none"` are left out, and without `showHidden`
   * the element itself, too.
   */
  draw(element: SvgElement, style = this.baseStyle, showHidden = true) {
    const { attributes, children, tag } = element;
    if (tag === "clipPath" || tag === "defs" || tag === "title") return;
    if (attributes.display === "none" && !showHidden) return;
    const opacity = Number(attributes.opacity ?? 1);
    if (opacity === 0) return;
    const ownStyle = readStyle(attributes, style);
    const needsOwnState = attributes.transform || attributes["clip-path"] || opacity < 1;
    if (!needsOwnState) {
      this.drawContent(element, ownStyle, children);
      return;
    }
    const { context } = this;
    context.save();
    const matrix = parseTransform(attributes.transform);
    if (matrix) context.transform(matrix.a, matrix.b, matrix.c, matrix.d, matrix.tx, matrix.ty);
    if (attributes["clip-path"]) this.clip(attributes["clip-path"]);
    if (opacity === 1) this.drawContent(element, ownStyle, children);
    else if (hasOnePaint(element, ownStyle)) {
      context.globalAlpha *= opacity;
      this.drawContent(element, ownStyle, children);
    } else this.drawAsGroup(opacity, () => this.drawContent(element, ownStyle, children));
    context.restore();
  }

  private drawContent(element: SvgElement, style: PaintStyle, children: SvgElement[]) {
    const target =
      element.tag === "use" ? this.elementsById.get((element.attributes.href ?? "").slice(1)) : undefined;
    if (target) this.draw(target, style);
    const path = createPath(element);
    if (path) this.paint(path, style);
    for (const child of children) this.draw(child, style, false);
  }

  private paint(path: Path2D, style: PaintStyle) {
    const { context } = this;
    const fill = () => {
      if (style.fill === "none") return;
      context.fillStyle = this.convertColor(style.fill ?? "#000");
      this.withAlpha(style["fill-opacity"], () => context.fill(path, style["fill-rule"] as CanvasFillRule));
    };
    const stroke = () => {
      if (!style.stroke || style.stroke === "none") return;
      context.strokeStyle = this.convertColor(style.stroke);
      context.lineWidth = Number(style["stroke-width"] ?? 1);
      context.lineJoin = (style["stroke-linejoin"] as CanvasLineJoin) ?? "miter";
      context.lineCap = (style["stroke-linecap"] as CanvasLineCap) ?? "butt";
      this.withAlpha(style["stroke-opacity"], () => context.stroke(path));
    };
    if (style["paint-order"]?.startsWith("stroke")) {
      stroke();
      fill();
    } else {
      fill();
      stroke();
    }
  }

  /**
   * Returns a color as it is painted. Colors are turned gray here, because browsers that prevent
   * fingerprinting return noise instead of the pixels of a finished image.
   */
  private convertColor(color: string) {
    if (!this.isGray) return color;
    // Let the canvas parse the color. It returns "#rrggbb", or "rgba(r, g, b, a)" for translucent ones.
    this.context.fillStyle = color;
    const parsed = String(this.context.fillStyle);
    if (parsed.startsWith("#")) return toGray(parsed);
    const [r, g, b, a] = (parsed.match(/[\d.]+/g) ?? []).map(Number);
    return toGray(toColor(r, g, b, a * 255));
  }

  private withAlpha(opacity: string | undefined, draw: () => void) {
    if (opacity === undefined) return draw();
    const before = this.context.globalAlpha;
    this.context.globalAlpha = before * Number(opacity);
    draw();
    this.context.globalAlpha = before;
  }

  private clip(reference: string) {
    const target = this.elementsById.get(reference.replace(/^url\(#|\)$/g, ""));
    if (!target) return;
    const area = new Path2D();
    for (const child of target.children) {
      const path = createPath(child);
      const matrix = parseTransform(child.attributes.transform);
      if (path) area.addPath(path, matrix && new DOMMatrix(Object.values(matrix)));
    }
    this.context.clip(area);
  }

  /** Applies an opacity to the whole group, so that overlapping parts don't show through each other. */
  private drawAsGroup(opacity: number, draw: () => void) {
    const { context, size } = this;
    const layer = createCanvas(size.width, size.height);
    const layerContext = layer.getContext("2d", { willReadFrequently: true }) as Canvas2D;
    layerContext.setTransform(context.getTransform());
    this.context = layerContext;
    draw();
    this.context = context;
    context.setTransform(1, 0, 0, 1, 0, 0);
    context.globalAlpha *= opacity;
    context.drawImage(layer, 0, 0);
  }
}

/** Creates a canvas. Workers have no document, and older browsers have no `OffscreenCanvas`. */
function createCanvas(width: number, height: number) {
  if (typeof OffscreenCanvas !== "undefined") return new OffscreenCanvas(width, height);
  return Object.assign(document.createElement("canvas"), { width, height });
}

function readStyle(attributes: Record<string, string>, from: PaintStyle): PaintStyle {
  let style = from;
  for (const name of INHERITED_ATTRIBUTES) {
    if (attributes[name] === undefined) continue;
    if (style === from) style = { ...from };
    style[name] = attributes[name];
  }
  return style;
}

/**
 * Whether an element is a single shape with only a fill or only a stroke, which needs no separate layer for
 * its opacity.
 */
function hasOnePaint({ tag, children }: SvgElement, style: PaintStyle) {
  return children.length === 0 && tag !== "use" && (style.fill === "none" || !style.stroke);
}

function createPath({ tag, attributes }: SvgElement): Path2D | undefined {
  const readNumber = (name: string) => Number(attributes[name] ?? 0);
  if (tag === "path") return new Path2D(attributes.d);
  const path = new Path2D();
  if (tag === "circle") path.arc(readNumber("cx"), readNumber("cy"), readNumber("r"), 0, 2 * Math.PI);
  else if (tag === "ellipse")
    path.ellipse(readNumber("cx"), readNumber("cy"), readNumber("rx"), readNumber("ry"), 0, 0, 2 * Math.PI);
  else if (tag === "rect") {
    const radius = Math.min(
      readNumber(attributes.rx ? "rx" : "ry"),
      readNumber("width") / 2,
      readNumber("height") / 2,
    );
    path.roundRect(readNumber("x"), readNumber("y"), readNumber("width"), readNumber("height"), radius);
  } else return undefined;
  return path;
}
