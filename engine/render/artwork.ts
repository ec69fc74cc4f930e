import type { Size } from "../geometry";
import type { SvgElement } from "../svg";
import { type Canvas2D, SvgPainter } from "./svg_painter";

/** An element of an SVG file, and its offset. */
export interface Piece {
  file: SvgElement;
  element: SvgElement;
  x: number;
  y: number;
}

/** Something that can be painted at any size. Plain data, so that it can be sent to a worker. */
export interface Artwork {
  width: number;
  height: number;
  /** Back to front. */
  pieces?: readonly Piece[];
  /** An image that only the page can draw, not a worker. */
  image?: HTMLImageElement;
  /** Everything above this y is painted again below it, in white and at half the size. */
  whiteTop?: number;
  /** Whether to paint the pieces in gray. The image is already gray then. */
  gray?: boolean;
  /** Whether the artwork is also drawn much smaller than it was painted. */
  isDrawnSmaller?: boolean;
}

/** Returns the size in pixels that an artwork takes on a canvas. `scale` is the number of pixels per unit. */
export function getPixelSize({ width, height }: Artwork, scale: number): Size {
  return { width: Math.max(1, Math.ceil(width * scale)), height: Math.max(1, Math.ceil(height * scale)) };
}

/** Paints into the upper left corner of a canvas, which must be clear there. */
export function paintArtwork(context: Canvas2D, artwork: Artwork, scale: number) {
  const { width, height, pieces = [], image, whiteTop, gray } = artwork;
  const size = getPixelSize(artwork, scale);
  context.save();
  // Clip to the size, so that the edges look the same on a larger canvas.
  context.beginPath();
  context.rect(0, 0, size.width, size.height);
  context.clip();
  context.scale(size.width / width, size.height / height);
  let painter: SvgPainter | undefined;
  for (const { file, element, x, y } of pieces) {
    if (painter?.file !== file) painter = new SvgPainter(context, file, size, gray);
    context.save();
    context.translate(x, y);
    painter.draw(element);
    context.restore();
  }
  if (image) context.drawImage(image, 0, 0, width, height);
  if (whiteTop !== undefined) whiten(context, width, whiteTop, size.width, whiteTop * scale);
  context.restore();
}

function whiten(context: Canvas2D, width: number, top: number, pixelWidth: number, pixelHeight: number) {
  context.drawImage(context.canvas, 0, 0, pixelWidth, pixelHeight, 0, top, width / 2, top / 2);
  context.globalCompositeOperation = "source-atop";
  context.fillStyle = "#fff";
  context.fillRect(0, top, width, top);
  context.globalCompositeOperation = "source-over";
}
