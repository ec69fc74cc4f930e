import { type Artwork, paintArtwork, type Size, sizeAt } from "./artwork";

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

const context = new OffscreenCanvas(1024, 1024).getContext("2d", { willReadFrequently: true });

/** The canvas seldom changes its size: for a new one it waits for the page, and that for its frame. */
function makeRoom(context: OffscreenCanvasRenderingContext2D, { width, height }: Size) {
  const { canvas } = context;
  if (canvas.width >= width && canvas.height >= height) {
    // With a rim, for what is drawn smaller mixes with its neighbours.
    context.clearRect(0, 0, width + RIM, height + RIM);
    return;
  }
  const both = { width: Math.max(canvas.width, width), height: Math.max(canvas.height, height) };
  Object.assign(canvas, both.width * both.height > MOST_PIXELS ? { width, height } : both);
}

async function paint({ id, artwork, scale }: Order): Promise<Delivery> {
  if (!context) return { id };
  try {
    const size = sizeAt(artwork, scale);
    makeRoom(context, size);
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
if (context) postMessage(undefined);
