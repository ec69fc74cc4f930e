import { pictureSource } from "../picture_source";
import { createMissingImageSvg } from "../placeholders";
import type { SpriteFrame } from "../sprite_frame";
import { getViewBox, parseSvg } from "../svg";
import type { Artwork } from "./artwork";
import { canPaintSvg } from "./svg_painter";

const reportedPaths = new Set<string>();

/** Loads the artwork of a frame, or a placeholder if there is no image. */
export async function loadArtwork({ path, width, height }: SpriteFrame, isGray: boolean): Promise<Artwork> {
  const artwork = (await loadDrawing(path)) ?? (await createDrawing(createMissingImageSvg(width, height)));
  return { ...artwork, gray: isGray };
}

/** Returns undefined if there is no image or it can't be parsed. Fails if it couldn't be loaded. */
async function loadDrawing(path: string): Promise<Artwork | undefined> {
  const text = await pictureSource.loadSvg(path);
  if (text === undefined) return undefined;
  try {
    return await createDrawing(text);
  } catch (error) {
    if (!reportedPaths.has(path)) console.warn(`picture "${path}": ${error}`);
    reportedPaths.add(path);
    return undefined;
  }
}

async function createDrawing(text: string): Promise<Artwork> {
  const root = parseSvg(text);
  const [left, top, width, height] = getViewBox(root);
  if (!canPaintSvg(root)) return createBrowserDrawing(text, width, height);
  return { width, height, pieces: [{ file: root, element: root, x: -left, y: -top }] };
}

/** Lets the browser draw an image that contains photos or anything else that `SvgPainter` doesn't support. */
async function createBrowserDrawing(text: string, width: number, height: number): Promise<Artwork> {
  const image = new Image(width, height);
  image.src = `data:image/svg+xml,${encodeURIComponent(text)}`;
  await image.decode();
  return { width, height, image };
}
