import { ImageSource, Texture, type WebGLRenderer } from "pixi.js";
import { clock } from "../clock";
import { reportError } from "../scheduler";
import { screenReveal } from "../screen_reveal";
import { type Artwork, paintArtwork, sizeAt } from "./artwork";
import { PaintWorkers } from "./paint_workers";

export type Context2D = CanvasRenderingContext2D;

/** Called when a painting is ready or was painted again. */
export type Viewer = () => void;

export class Painting {
  texture: Texture | undefined = undefined;
  /** @internal Pixels per unit of the artwork; 0 until it is painted. */
  scale = 0;
  /** @internal Scale of the version that is being painted. */ begun = 0;
  /** @internal */ wanted = 0;
  /** @internal */ readonly viewers = new Set<Viewer>();
  /** @internal */ idleSince = 0;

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
const MAX_SIDE = 4096;
const MAX_PIXELS = 8_000_000;

/** An artwork that waits to become a texture. Without a bitmap, it still has to be painted. */
interface Finished {
  painting: Painting;
  artwork: Artwork;
  scale: number;
  bitmap?: ImageBitmap;
}

/** Paints images into textures when they are needed, a few per frame, and drops those no longer used. */
export class Paintings {
  private readonly all = new Map<string, Painting>();
  private readonly workers = new PaintWorkers();
  /** Number of paintings that the workers are busy with. */
  private inWorkers = 0;
  private readonly queue: Finished[] = [];
  private readonly context: Context2D;
  private lastSweepAt = 0;
  /** Whether bitmaps from workers can be uploaded; undefined until the first upload. */
  private takesBitmaps: boolean | undefined = undefined;

  constructor(private readonly renderer: WebGLRenderer) {
    // Keep this canvas in main memory, because these shapes have finer edges when drawn by software, and the
    // graphics card doesn't stall.
    const context = document.createElement("canvas").getContext("2d", { willReadFrequently: true });
    if (!context) throw new Error("this browser does not support 2D canvases");
    this.context = context;
  }

  get size() {
    return this.all.size;
  }

  /** Returns a painting, and calls `viewer` when it is ready or was repainted at a higher resolution. */
  use(key: string, scale: number, load: () => Promise<Artwork>, viewer: Viewer): Painting {
    let painting = this.all.get(key);
    if (!painting) {
      painting = new Painting(key, load);
      this.all.set(key, painting);
    }
    painting.viewers.add(viewer);
    if (scale > painting.wanted * 1.02) {
      painting.wanted = scale;
      void this.fetch(painting);
    }
    return painting;
  }

  /** Whether nothing is waiting to be painted. */
  get isIdle() {
    return this.queue.length + this.inWorkers === 0;
  }

  /** Paints something in advance that will be needed soon. */
  prepare(key: string, scale: number, load: () => Promise<Artwork>) {
    if (this.all.has(key)) return;
    const nobody = () => {};
    this.leave(this.use(key, scale, load, nobody), nobody);
  }

  leave(painting: Painting, viewer: Viewer) {
    painting.viewers.delete(viewer);
    if (painting.viewers.size === 0) painting.idleSince = clock.steady();
  }

  /** Paints for as long as a frame allows. `seconds` have passed since the last frame. */
  work(seconds: number) {
    const now = clock.steady();
    if (now - this.lastSweepAt > 5000) this.sweep(now);
    const haste = screenReveal.coversAll ? FROZEN_BUDGET_MS : WAITING_BUDGET_MS;
    const budget = screenReveal.isWaiting ? haste : seconds * 1000 * PAINTING_SHARE;
    do {
      const next = this.queue.shift();
      if (!next) return;
      this.finish(next);
    } while (clock.steady() - now < budget);
  }

  /** Drops all paintings after the graphics card has lost them. Their painters request them again. */
  dropAll() {
    this.takesBitmaps = undefined;
    const viewers = [...this.all.values()].flatMap((painting) => [...painting.viewers]);
    for (const painting of this.all.values()) this.drop(painting);
    for (const viewer of viewers) viewer();
  }

  private async fetch(painting: Painting) {
    try {
      const artwork = await painting.load();
      const scale = scaleFor(artwork, painting.wanted);
      if (this.all.get(painting.key) !== painting || scale <= painting.begun) return;
      painting.begun = scale;
      let bitmap: ImageBitmap | undefined;
      if (this.takesBitmaps !== false) {
        this.inWorkers++;
        bitmap = await this.workers.paint(artwork, scale).finally(() => this.inWorkers--);
      }
      this.queue.push({ painting, artwork, scale, bitmap });
    } catch (error) {
      reportError(error);
      painting.begun = 0;
      setTimeout(() => this.fetchAgain(painting), RETRY_DELAY_MS);
    }
  }

  private fetchAgain(painting: Painting) {
    if (painting.viewers.size > 0) void this.fetch(painting);
    else if (!painting.texture) this.drop(painting);
  }

  private finish({ painting, artwork, scale, bitmap }: Finished) {
    if (this.all.get(painting.key) !== painting || scale <= painting.scale) {
      bitmap?.close();
      return;
    }
    const source = (bitmap && this.uploadBitmap(bitmap, artwork)) ?? this.paintHere(artwork, scale);
    painting.texture?.destroy(true);
    painting.texture = new Texture({ source });
    painting.scale = scale;
    for (const viewer of [...painting.viewers]) viewer();
  }

  private paintHere(artwork: Artwork, scale: number) {
    const { context } = this;
    Object.assign(context.canvas, sizeAt(artwork, scale));
    paintArtwork(context, artwork, scale);
    return this.upload(context.canvas, artwork);
  }

  /** Returns undefined if the browser can't upload what a worker has painted. */
  private uploadBitmap(bitmap: ImageBitmap, artwork: Artwork) {
    const { gl } = this.renderer;
    // Only check the first upload, because reading errors stalls the graphics card. Clear older errors before
    // it.
    const isFirst = this.takesBitmaps === undefined;
    if (isFirst) gl.getError();
    const source = this.upload(bitmap, artwork);
    bitmap.close();
    if (isFirst) this.takesBitmaps = gl.getError() === gl.NO_ERROR;
    if (this.takesBitmaps) return source;
    source.destroy();
    return undefined;
  }

  private upload(resource: ImageBitmap | HTMLCanvasElement, { shrinks = false }: Artwork) {
    const source = new ImageSource({
      resource,
      alphaMode: "premultiply-alpha-on-upload",
      autoGenerateMipmaps: shrinks,
      autoGarbageCollect: false,
    });
    this.renderer.texture.initSource(source);
    // Release the canvas, because the next image reuses it. The pixels are already on the graphics card.
    (source as { resource: unknown }).resource = undefined;
    return source;
  }

  private sweep(now: number) {
    this.lastSweepAt = now;
    const unseen = [...this.all.values()].filter(({ viewers }) => viewers.size === 0);
    // Drop large paintings that have been unused for long first. The small images of a screen painted ahead
    // cost little.
    const costOf = (painting: Painting) => pixelsOf(painting) * (now - painting.idleSince);
    unseen.sort((a, b) => costOf(a) - costOf(b));
    let pixels = 0;
    for (const painting of unseen) {
      pixels += pixelsOf(painting);
      if (pixels > MAX_UNUSED_PIXELS && now - painting.idleSince > MIN_KEEP_MS) this.drop(painting);
    }
  }

  private drop(painting: Painting) {
    painting.texture?.destroy(true);
    painting.texture = undefined;
    this.all.delete(painting.key);
  }
}

function pixelsOf({ texture }: Painting) {
  return texture ? texture.source.width * texture.source.height : 0;
}

function scaleFor({ width, height }: Artwork, wanted: number) {
  return Math.min(wanted, MAX_SIDE / Math.max(width, height), Math.sqrt(MAX_PIXELS / (width * height)));
}
