import { pictureSource } from "../picture_source";
import { missingPicture } from "../placeholders";
import type { SpriteFrame } from "../sprite_frame";
import { readSvg, viewBoxOf } from "../svg";
import type { Artwork } from "./artwork";
import { isPlain } from "./svg_painter";

const unreadable = new Set<string>();

/** Loads the artwork of a frame, or a placeholder if there is no image. */
export async function pictureArtwork({ path, width, height }: SpriteFrame, gray: boolean): Promise<Artwork> {
  const artwork = (await drawingAt(path)) ?? (await drawingOf(missingPicture(width, height)));
  return { ...artwork, gray };
}

/** Returns undefined if there is no image or it can't be parsed. Fails if it couldn't be loaded. */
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
  return { width, height, pieces: [{ file: root, element: root, x: -left, y: -top }] };
}

/** Draws photos, and everything else that isn't made of plain shapes. */
async function browserDrawing(text: string, width: number, height: number): Promise<Artwork> {
  const image = new Image(width, height);
  image.src = `data:image/svg+xml,${encodeURIComponent(text)}`;
  await image.decode();
  return { width, height, image };
}
