import type { Size } from "../geometry";
import type { SvgElement } from "../svg";
import { type Canvas2D, SvgPainter } from "./svg_painter";

/** An element of a file, and how far it is moved. */
export interface Piece {
  file: SvgElement;
  element: SvgElement;
  x: number;
  y: number;
}

/** Something that can be painted at any size. Plain data, so that a worker can do it. */
export interface Artwork {
  width: number;
  height: number;
  /** Back to front. */
  pieces?: readonly Piece[];
  /** A picture that only the page itself can draw. */
  image?: HTMLImageElement;
  /** Where all that lies above is repeated in white at half the size. */
  whiteTop?: number;
  grey?: boolean;
  /** Also drawn much smaller than painted. */
  shrinks?: boolean;
}

/** What an artwork takes of a canvas, in pixels; `scale` tells how many of them a unit of it has. */
export function sizeAt({ width, height }: Artwork, scale: number): Size {
  return { width: Math.max(1, Math.ceil(width * scale)), height: Math.max(1, Math.ceil(height * scale)) };
}

/** Paints into the upper left of a canvas that is clear there. */
export function paintArtwork(context: Canvas2D, artwork: Artwork, scale: number) {
  const { width, height, pieces = [], image, whiteTop, grey } = artwork;
  const size = sizeAt(artwork, scale);
  context.save();
  // The same edges, however large the canvas is.
  context.beginPath();
  context.rect(0, 0, size.width, size.height);
  context.clip();
  context.scale(size.width / width, size.height / height);
  let painter: SvgPainter | undefined;
  for (const { file, element, x, y } of pieces) {
    if (painter?.file !== file) painter = new SvgPainter(context, file, size);
    context.save();
    context.translate(x, y);
    painter.draw(element);
    context.restore();
  }
  if (image) context.drawImage(image, 0, 0, width, height);
  if (whiteTop !== undefined) whiten(context, width, whiteTop, size.width, whiteTop * scale);
  if (grey) takeColour(context, size);
  context.restore();
}

function whiten(context: Canvas2D, width: number, top: number, across: number, down: number) {
  context.drawImage(context.canvas, 0, 0, across, down, 0, top, width / 2, top / 2);
  context.globalCompositeOperation = "source-atop";
  context.fillStyle = "#fff";
  context.fillRect(0, top, width, top);
  context.globalCompositeOperation = "source-over";
}

function takeColour(context: Canvas2D, { width, height }: Size) {
  const pixels = context.getImageData(0, 0, width, height);
  const { data } = pixels;
  for (let i = 0; i < data.length; i += 4)
    data[i] = data[i + 1] = data[i + 2] = lightness(data[i], data[i + 1], data[i + 2]);
  context.putImageData(pixels, 0, 0);
}

export function lightness(red: number, green: number, blue: number) {
  return 0.3 * red + 0.59 * green + 0.11 * blue;
}
