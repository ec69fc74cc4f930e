import { pictureSource } from "../picture_source";
import { createMissingImageSvg } from "../placeholders";
import type { SpriteFrame } from "../sprite_frame";
import { getViewBox, parseSvg } from "../svg";
import type { Artwork } from "./artwork";
import { canPaintSvg } from "./svg_painter";

const reportedPaths = new Set<string>();

/** Loads the artwork of a frame, or a placeholder if there is no image. */
export async function loadArtwork({ path, width, height }: SpriteFrame, isGray: boolean): Promise<Artwork> {
  return (await loadDrawing(path, isGray)) ?? createDrawing(createMissingImageSvg(width, height), isGray);
}

/** Returns undefined if there is no image or it can't be parsed. Fails if it couldn't be loaded. */
async function loadDrawing(path: string, isGray: boolean): Promise<Artwork | undefined> {
  const text = await pictureSource.loadSvg(path);
  if (text === undefined) return undefined;
  try {
    return await createDrawing(text, isGray);
  } catch (error) {
    if (!reportedPaths.has(path)) console.warn(`picture "${path}": ${error}`);
    reportedPaths.add(path);
    return undefined;
  }
}

async function createDrawing(text: string, isGray: boolean): Promise<Artwork> {
  const root = parseSvg(text);
  const [left, top, width, height] = getViewBox(root);
  if (!canPaintSvg(root)) return createBrowserDrawing(isGray ? addGrayFilter(text) : text, width, height);
  return { width, height, pieces: [{ file: root, element: root, x: -left, y: -top }], gray: isGray };
}

/** Returns the same SVG file in gray. Keeps its first tag, which says how large the image is. */
function addGrayFilter(text: string) {
  const toLightness = "0.3 0.59 0.11 0 0 ";
  const filter = `<filter id="gray-filter" color-interpolation-filters="sRGB"><feColorMatrix values="${toLightness.repeat(3)}0 0 0 1 0"/></filter>`;
  return text
    .replace(/<svg[^>]*>/, `$&${filter}<g filter="url(#gray-filter)">`)
    .replace(/<\/svg>\s*$/, "</g></svg>");
}

/** Lets the browser draw an image that contains photos or anything else that `SvgPainter` doesn't support. */
async function createBrowserDrawing(text: string, width: number, height: number): Promise<Artwork> {
  const image = new Image(width, height);
  image.src = `data:image/svg+xml,${encodeURIComponent(text)}`;
  await image.decode();
  return { width, height, image };
}
