import type { Size } from "../geometry";
import { type Artwork, paintArtwork, sizeAt } from "./artwork";

/** What the page asks for, and what it gets: no bitmap where something went wrong. */
export interface Order {
  id: number;
  artwork: Artwork;
  scale: number;
}
export interface Delivery {
  id: number;
  bitmap?: ImageBitmap;
}

const RIM = 2;
/** Beyond them the canvas fits the one picture only. */
const MOST_PIXELS = 4_000_000;

/**
 * Firefox copies the whole canvas for each picture that is cut out of it, on the page's own thread: one canvas for all
 * would keep a screen waiting for its little pictures. The last one grows.
 */
const contexts = [64, 128, 256, 512, 1024].flatMap(
  (side) => new OffscreenCanvas(side, side).getContext("2d", { willReadFrequently: true }) ?? [],
);

/** A canvas seldom changes its size: for a new one it waits for the page, and that for its frame. */
function makeRoom({ width, height }: Size) {
  const context = contexts.find(({ canvas }) => canvas.width >= width && canvas.height >= height);
  if (context) {
    // With a rim, for what is drawn smaller mixes with its neighbours.
    context.clearRect(0, 0, width + RIM, height + RIM);
    return context;
  }
  const largest = contexts[contexts.length - 1];
  const { canvas } = largest;
  const both = { width: Math.max(canvas.width, width), height: Math.max(canvas.height, height) };
  Object.assign(canvas, both.width * both.height > MOST_PIXELS ? { width, height } : both);
  return largest;
}

async function paint({ id, artwork, scale }: Order): Promise<Delivery> {
  try {
    const size = sizeAt(artwork, scale);
    const context = makeRoom(size);
    paintArtwork(context, artwork, scale);
    return { id, bitmap: await createImageBitmap(context.canvas, 0, 0, size.width, size.height) };
  } catch {
    return { id };
  }
}

addEventListener("message", async ({ data }: MessageEvent<Order>) => {
  const delivery = await paint(data);
  postMessage(delivery, { transfer: delivery.bitmap ? [delivery.bitmap] : [] });
});
// Now the page can count on it.
if (contexts.length > 0) postMessage(undefined);
