import { pictureSource } from "../picture_source";
import type { SpriteFrame } from "../sprite_frame";
import { missingPicture } from "../stand_ins";
import { readSvg, viewBoxOf } from "../svg";
import type { Artwork, Context2D } from "./paintings";
import { isPlain, SvgPainter } from "./svg_painter";

const unreadable = new Set<string>();

/** Makes ready what a frame shows; a frame without a picture shows that something is missing. */
export async function pictureArtwork({ path, width, height }: SpriteFrame, grey: boolean): Promise<Artwork> {
  const artwork = (await drawingAt(path)) ?? (await drawingOf(missingPicture(width, height)));
  return grey ? greyed(artwork) : artwork;
}

/** Nothing where there is no picture, or none that can be read. One that did not come is an error. */
async function drawingAt(path: string): Promise<Artwork | undefined> {
  const text = await pictureSource.svg(path);
  if (text === undefined) return undefined;
  try {
    return await drawingOf(text);
  } catch (error) {
    if (!unreadable.has(path)) console.warn(`picture "${path}": ${error}`);
    unreadable.add(path);
    return undefined;
  }
}

async function drawingOf(text: string): Promise<Artwork> {
  const root = readSvg(text);
  const [left, top, width, height] = viewBoxOf(root);
  if (!isPlain(root)) return browserDrawing(text, width, height);
  return {
    width,
    height,
    draw(context) {
      context.translate(-left, -top);
      new SvgPainter(context, root).draw(root);
    },
  };
}

/** For photographs and whatever else is more than plain shapes. */
async function browserDrawing(text: string, width: number, height: number): Promise<Artwork> {
  const image = new Image(width, height);
  image.src = `data:image/svg+xml,${encodeURIComponent(text)}`;
  await image.decode();
  return { width, height, draw: (context) => context.drawImage(image, 0, 0, width, height) };
}

export function greyed(artwork: Artwork): Artwork {
  return {
    ...artwork,
    draw(context, scale) {
      artwork.draw(context, scale);
      takeColour(context);
    },
  };
}

function takeColour(context: Context2D) {
  const { width, height } = context.canvas;
  const pixels = context.getImageData(0, 0, width, height);
  const { data } = pixels;
  for (let i = 0; i < data.length; i += 4)
    data[i] = data[i + 1] = data[i + 2] = lightness(data[i], data[i + 1], data[i + 2]);
  context.putImageData(pixels, 0, 0);
}

export function lightness(red: number, green: number, blue: number) {
  return 0.3 * red + 0.59 * green + 0.11 * blue;
}
