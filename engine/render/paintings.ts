import { ImageSource, Texture, type WebGLRenderer } from "pixi.js";
import { clock } from "../clock";
import { reportError } from "../scheduler";
import { screenReveal } from "../screen_reveal";
import { type Artwork, getPixelSize, paintArtwork } from "./artwork";
import { PaintWorkers } from "./paint_workers";

export type Context2D = CanvasRenderingContext2D;

/** Called when a painting is ready, was painted again, or was lost and has to be requested again. */
export type RedrawCallback = () => void;

export class Painting {
  texture: Texture | undefined = undefined;
  /** @internal Pixels per unit of the artwork; 0 until it is painted. */
  scale = 0;
  /** @internal Scale of the version that is being painted. */
  scaleInProgress = 0;
  /** @internal */
  wantedScale = 0;
  /** @internal */
  readonly redrawCallbacks = new Set<RedrawCallback>();
  /** @internal */
  idleSince = 0;

  constructor(
    readonly key: string,
    readonly load: () => Promise<Artwork>,
  ) {}
}

/** Share of each frame's time that may be spent on painting. */
const PAINTING_SHARE = 0.3;
/** Milliseconds per frame for painting while a screen waits for it. */
const WAITING_BUDGET_MS = 40;
/** Milliseconds per frame for painting while the whole display is frozen. */
const FROZEN_BUDGET_MS = 150;
/** Milliseconds until an image that failed to load is requested again. */
const RETRY_DELAY_MS = 5000;
/** Maximum total size, in pixels, of the unused paintings that are kept for screens that open later. */
const MAX_UNUSED_PIXELS = 20_000_000;
/** Minimum milliseconds for which an unused painting is kept, even beyond `MAX_UNUSED_PIXELS`. */
const MIN_KEEP_MS = 30_000;
/** Larger images would take too much memory. Some graphics cards allow only smaller ones. */
const MAX_SIDE_PIXELS = 4096;
const MAX_PIXELS = 8_000_000;

/** An artwork that waits to become a texture. Without a bitmap, it still has to be painted. */
interface PendingTexture {
  painting: Painting;
  artwork: Artwork;
  scale: number;
  bitmap?: ImageBitmap;
}

/** Paints images into textures when they are needed, a few per frame, and drops those no longer used. */
export class Paintings {
  private readonly paintingsByKey = new Map<string, Painting>();
  private readonly workers = new PaintWorkers();
  /** Number of paintings that the workers are busy with. */
  private workerPaintingCount = 0;
  private readonly queue: PendingTexture[] = [];
  private readonly context: Context2D;
  private lastSweepAt = 0;
  /** Whether bitmaps from workers can be uploaded; undefined until the first upload. */
  private canUploadBitmaps: boolean | undefined = undefined;
  private readonly maxSidePixels: number;

  constructor(private readonly renderer: WebGLRenderer) {
    // Keep this canvas in main memory, because these shapes have finer edges when drawn by software, and the
    // graphics card doesn't stall.
    const context = document.createElement("canvas").getContext("2d", { willReadFrequently: true });
    if (!context) throw new Error("this browser does not support 2D canvases");
    this.context = context;
    const { gl } = renderer;
    this.maxSidePixels = Math.min(MAX_SIDE_PIXELS, gl.getParameter(gl.MAX_TEXTURE_SIZE));
  }

  get size() {
    return this.paintingsByKey.size;
  }

  /** Returns a painting, and calls `redraw` when it is ready or was repainted at a higher resolution. */
  acquire(key: string, scale: number, load: () => Promise<Artwork>, redraw: RedrawCallback): Painting {
    let painting = this.paintingsByKey.get(key);
    if (!painting) {
      painting = new Painting(key, load);
      this.paintingsByKey.set(key, painting);
    }
    painting.redrawCallbacks.add(redraw);
    if (scale > painting.wantedScale * 1.02) {
      painting.wantedScale = scale;
      void this.requestPainting(painting);
    }
    return painting;
  }

  /** Whether nothing is waiting to be painted. */
  get isIdle() {
    return this.queue.length + this.workerPaintingCount === 0;
  }

  /** Paints an image or a figure that a later screen will need. */
  paintAhead(key: string, scale: number, load: () => Promise<Artwork>) {
    if (this.paintingsByKey.has(key)) return;
    const ignoreRedraw = () => {};
    this.release(this.acquire(key, scale, load, ignoreRedraw), ignoreRedraw);
  }

  release(painting: Painting, redraw: RedrawCallback) {
    painting.redrawCallbacks.delete(redraw);
    if (painting.redrawCallbacks.size === 0) painting.idleSince = clock.steady();
  }

  /** Paints for as long as a frame allows. `seconds` have passed since the last frame. */
  paintForFrame(seconds: number) {
    const now = clock.steady();
    if (now - this.lastSweepAt > 5000) this.sweep(now);
    const waitingBudget = screenReveal.isDisplayFrozen ? FROZEN_BUDGET_MS : WAITING_BUDGET_MS;
    const budget = screenReveal.isWaiting ? waitingBudget : seconds * 1000 * PAINTING_SHARE;
    do {
      const next = this.queue.shift();
      if (!next) return;
      this.createTexture(next);
    } while (clock.steady() - now < budget);
  }

  /** Drops all paintings after the graphics card has lost them. Their painters request them again. */
  dropAll() {
    this.canUploadBitmaps = undefined;
    const callbacks = [...this.paintingsByKey.values()].flatMap((painting) => [...painting.redrawCallbacks]);
    for (const painting of this.paintingsByKey.values()) this.drop(painting);
    for (const redraw of callbacks) redraw();
  }

  private async requestPainting(painting: Painting) {
    try {
      const artwork = await painting.load();
      const scale = limitScale(artwork, painting.wantedScale, this.maxSidePixels);
      if (this.paintingsByKey.get(painting.key) !== painting || scale <= painting.scaleInProgress) return;
      painting.scaleInProgress = scale;
      let bitmap: ImageBitmap | undefined;
      if (this.canUploadBitmaps !== false) {
        this.workerPaintingCount++;
        bitmap = await this.workers.paint(artwork, scale).finally(() => this.workerPaintingCount--);
      }
      this.queue.push({ painting, artwork, scale, bitmap });
    } catch (error) {
      reportError(error);
      painting.scaleInProgress = 0;
      setTimeout(() => this.retryPainting(painting), RETRY_DELAY_MS);
    }
  }

  private retryPainting(painting: Painting) {
    if (painting.redrawCallbacks.size > 0) void this.requestPainting(painting);
    else if (!painting.texture) this.drop(painting);
  }

  private createTexture({ painting, artwork, scale, bitmap }: PendingTexture) {
    if (this.paintingsByKey.get(painting.key) !== painting || scale <= painting.scale) {
      bitmap?.close();
      return;
    }
    const source = (bitmap && this.uploadBitmap(bitmap, artwork)) ?? this.paintOnPage(artwork, scale);
    painting.texture?.destroy(true);
    painting.texture = new Texture({ source });
    painting.scale = scale;
    for (const redraw of [...painting.redrawCallbacks]) redraw();
  }

  private paintOnPage(artwork: Artwork, scale: number) {
    const { context } = this;
    Object.assign(context.canvas, getPixelSize(artwork, scale));
    paintArtwork(context, artwork, scale);
    return this.upload(context.canvas, artwork);
  }

  /** Returns undefined if the browser can't upload what a worker has painted. */
  private uploadBitmap(bitmap: ImageBitmap, artwork: Artwork) {
    const { gl } = this.renderer;
    // Only check the first upload, because reading errors stalls the graphics card. Clear older errors before
    // it.
    const isFirst = this.canUploadBitmaps === undefined;
    if (isFirst) gl.getError();
    const source = this.upload(bitmap, artwork);
    bitmap.close();
    if (isFirst) this.canUploadBitmaps = gl.getError() === gl.NO_ERROR;
    if (this.canUploadBitmaps) return source;
    source.destroy();
    return undefined;
  }

  private upload(resource: ImageBitmap | HTMLCanvasElement, { isDrawnSmaller = false }: Artwork) {
    const source = new ImageSource({
      resource,
      alphaMode: "premultiply-alpha-on-upload",
      autoGenerateMipmaps: isDrawnSmaller,
      autoGarbageCollect: false,
    });
    this.renderer.texture.initSource(source);
    // Release the canvas, because the next image reuses it. The pixels are already on the graphics card.
    (source as { resource: unknown }).resource = undefined;
    return source;
  }

  private sweep(now: number) {
    this.lastSweepAt = now;
    const unusedPaintings = [...this.paintingsByKey.values()].filter(
      ({ redrawCallbacks }) => redrawCallbacks.size === 0,
    );
    // Drop the paintings with the highest cost, which are large ones that have been unused for long. This
    // keeps the small images that were painted ahead for a later screen.
    const getCost = (painting: Painting) => countPixels(painting) * (now - painting.idleSince);
    unusedPaintings.sort((a, b) => getCost(a) - getCost(b));
    let pixels = 0;
    for (const painting of unusedPaintings) {
      pixels += countPixels(painting);
      if (pixels > MAX_UNUSED_PIXELS && now - painting.idleSince > MIN_KEEP_MS) this.drop(painting);
    }
  }

  private drop(painting: Painting) {
    painting.texture?.destroy(true);
    painting.texture = undefined;
    this.paintingsByKey.delete(painting.key);
  }
}

function countPixels({ texture }: Painting) {
  return texture ? texture.source.width * texture.source.height : 0;
}

function limitScale({ width, height }: Artwork, wanted: number, maxSidePixels: number) {
  return Math.min(wanted, maxSidePixels / Math.max(width, height), Math.sqrt(MAX_PIXELS / (width * height)));
}
