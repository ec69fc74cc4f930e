import type { Size } from "../geometry";
import { type Artwork, getPixelSize, paintArtwork } from "./artwork";

export interface PaintRequest {
  id: number;
  artwork: Artwork;
  scale: number;
}
/** The worker's response. Without a bitmap, painting has failed. */
export interface PaintResult {
  id: number;
  bitmap?: ImageBitmap;
}

const CLEARED_MARGIN = 2;
/**
 * Number of pixels up to which the largest canvas grows. If it would have to exceed this for an image, it
 * gets exactly that image's size instead.
 */
const MAX_PIXELS = 4_000_000;

/**
 * Canvases of several sizes. Firefox copies the whole canvas for each image cut out of it, on the page's main
 * thread, so with a single large one, the small images of a screen would take long. The last canvas grows if
 * necessary.
 */
const contexts = [64, 128, 256, 512, 1024].flatMap(
  (side) => new OffscreenCanvas(side, side).getContext("2d", { willReadFrequently: true }) ?? [],
);

/**
 * Returns a canvas that is large enough. Rarely resizes one, because a new canvas has to wait for the page's
 * next frame.
 */
function prepareContext({ width, height }: Size) {
  const context = contexts.find(({ canvas }) => canvas.width >= width && canvas.height >= height);
  if (context) {
    // Clear a margin too, because images that are drawn smaller mix with the pixels next to them.
    context.clearRect(0, 0, width + CLEARED_MARGIN, height + CLEARED_MARGIN);
    return context;
  }
  const largestContext = contexts[contexts.length - 1];
  const { canvas } = largestContext;
  const enlarged = { width: Math.max(canvas.width, width), height: Math.max(canvas.height, height) };
  Object.assign(canvas, enlarged.width * enlarged.height > MAX_PIXELS ? { width, height } : enlarged);
  return largestContext;
}

async function paint({ id, artwork, scale }: PaintRequest): Promise<PaintResult> {
  try {
    const size = getPixelSize(artwork, scale);
    const context = prepareContext(size);
    paintArtwork(context, artwork, scale);
    return { id, bitmap: await createImageBitmap(context.canvas, 0, 0, size.width, size.height) };
  } catch {
    return { id };
  }
}

addEventListener("message", async ({ data }: MessageEvent<PaintRequest>) => {
  const result = await paint(data);
  postMessage(result, { transfer: result.bitmap ? [result.bitmap] : [] });
});
// Tells the page that this worker can paint.
if (contexts.length > 0) postMessage(undefined);
