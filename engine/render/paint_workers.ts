import type { Artwork } from "./artwork";
import type { Order, PaintResult } from "./paint_worker";
import { isClipped } from "./svg_painter";

const WORKER_COUNT = 2;

/** Workers that paint in parallel to the game, so that no frame waits for them. */
export class PaintWorkers {
  /** Workers that have started. The first one gets the next artwork. */
  private ready: Worker[] = [];
  private readonly waiting = new Map<number, { worker: Worker; done: (bitmap?: ImageBitmap) => void }>();
  private orders = 0;

  constructor() {
    if (typeof OffscreenCanvas === "undefined") return;
    for (let i = 0; i < WORKER_COUNT; i++) this.start();
  }

  /** Returns undefined if no worker can paint the artwork, so that the page has to. */
  paint(artwork: Artwork, scale: number): Promise<ImageBitmap | undefined> {
    const worker = isForPage(artwork) ? undefined : this.ready.shift();
    if (!worker) return Promise.resolve(undefined);
    this.ready.push(worker);
    const order: Order = { id: ++this.orders, artwork, scale };
    return new Promise((done) => {
      this.waiting.set(order.id, { worker, done });
      worker.postMessage(order);
    });
  }

  private start() {
    const worker = new Worker(new URL("./paint_worker.ts", import.meta.url), { type: "module" });
    worker.onmessage = ({ data }: MessageEvent<PaintResult | undefined>) => {
      if (data) this.deliver(data);
      else this.ready.push(worker);
    };
    worker.onerror = () => this.onWorkerError(worker);
  }

  private deliver({ id, bitmap }: PaintResult) {
    this.waiting.get(id)?.done(bitmap);
    this.waiting.delete(id);
  }

  private onWorkerError(failed: Worker) {
    this.ready = this.ready.filter((worker) => worker !== failed);
    for (const [id, { worker }] of this.waiting) if (worker === failed) this.deliver({ id });
  }
}

/**
 * Whether only the page can paint an artwork. Workers have no images, and in some browsers they clip shapes
 * without smoothing their edges.
 */
function isForPage({ image, pieces = [] }: Artwork) {
  return image !== undefined || pieces.some(({ element }) => isClipped(element));
}
