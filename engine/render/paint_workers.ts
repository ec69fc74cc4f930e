import type { Artwork } from "./artwork";
import type { PaintRequest, PaintResult } from "./paint_worker";
import { isClipped } from "./svg_painter";

const WORKER_COUNT = 2;

/** Workers that paint in parallel to the game, so that no frame waits for them. */
export class PaintWorkers {
  /** Workers that have started. The first one gets the next artwork. */
  private readyWorkers: Worker[] = [];
  private readonly pendingRequests = new Map<
    number,
    { worker: Worker; done: (bitmap?: ImageBitmap) => void }
  >();
  private lastRequestId = 0;

  constructor() {
    if (typeof OffscreenCanvas === "undefined") return;
    for (let i = 0; i < WORKER_COUNT; i++) this.start();
  }

  /** Returns undefined if no worker can paint the artwork, so that the page has to. */
  paint(artwork: Artwork, scale: number): Promise<ImageBitmap | undefined> {
    const worker = needsPage(artwork) ? undefined : this.readyWorkers.shift();
    if (!worker) return Promise.resolve(undefined);
    this.readyWorkers.push(worker);
    const request: PaintRequest = { id: ++this.lastRequestId, artwork, scale };
    return new Promise((done) => {
      this.pendingRequests.set(request.id, { worker, done });
      worker.postMessage(request);
    });
  }

  private start() {
    const worker = new Worker(new URL("./paint_worker.ts", import.meta.url), { type: "module" });
    worker.onmessage = ({ data }: MessageEvent<PaintResult | undefined>) => {
      if (data) this.resolveRequest(data);
      else this.readyWorkers.push(worker);
    };
    worker.onerror = () => this.onWorkerError(worker);
  }

  private resolveRequest({ id, bitmap }: PaintResult) {
    this.pendingRequests.get(id)?.done(bitmap);
    this.pendingRequests.delete(id);
  }

  private onWorkerError(failed: Worker) {
    this.readyWorkers = this.readyWorkers.filter((worker) => worker !== failed);
    for (const [id, { worker }] of this.pendingRequests) if (worker === failed) this.resolveRequest({ id });
  }
}

/**
 * Whether only the page can paint an artwork. Workers have no images, and in some browsers they clip shapes
 * without smoothing their edges.
 */
function needsPage({ image, pieces = [] }: Artwork) {
  return image !== undefined || pieces.some(({ element }) => isClipped(element));
}
