import { ImageSource, Texture, type WebGLRenderer } from "pixi.js";
import { clock } from "../clock";
import { curtain } from "../curtain";
import { reportError } from "../scheduler";

export type Context2D = CanvasRenderingContext2D;

/** Something that can be painted at any size. */
export interface Artwork {
  width: number;
  height: number;
  /** The context counts in the artwork's own units; `scale` tells how many pixels one of them has. */
  draw(context: Context2D, scale: number): void;
  /** Also drawn much smaller than painted. */
  shrinks?: boolean;
}

/** Told when a painting is there, or there anew. */
export type Viewer = () => void;

export class Painting {
  texture: Texture | undefined = undefined;
  /** @internal Pixels for a unit of the artwork; 0 before it was painted. */
  scale = 0;
  /** @internal */ wanted = 0;
  /** @internal */ readonly viewers = new Set<Viewer>();
  /** @internal */ idleSince = 0;

  constructor(
    readonly key: string,
    readonly load: () => Promise<Artwork>,
  ) {}
}

/** The share of the time that may go into painting. */
const SHARE = 0.3;
/** Milliseconds of a frame while a screen waits for it, and while the whole picture does. */
const HASTE = 40;
const MOST_HASTE = 150;
/** Milliseconds after which a picture that could not be had is asked for again. */
const PAUSE = 5000;
/** Pixels of unseen paintings that are kept, for screens come back. */
const MOST_UNSEEN = 12_000_000;
/** Milliseconds that even those beyond are kept. */
const KEEP = 30_000;
const LONGEST_SIDE = 4096;
const MOST_PIXELS = 8_000_000;

/** Paints pictures into textures as they are needed, a few in a frame, and forgets those nobody looks at. */
export class Paintings {
  private readonly all = new Map<string, Painting>();
  private readonly queue: { painting: Painting; artwork: Artwork }[] = [];
  private readonly context: Context2D;
  private swept = 0;

  constructor(private readonly renderer: WebGLRenderer) {
    // Kept in the processor's memory: drawn by software these shapes have finer edges, and nothing stalls.
    const context = document.createElement("canvas").getContext("2d", { willReadFrequently: true });
    if (!context) throw new Error("this browser draws no canvas");
    this.context = context;
  }

  get size() {
    return this.all.size;
  }

  /** Looks at a painting. The viewer is told when it is there, or has become finer. */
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

  /** Nobody waits for a painting. */
  get isIdle() {
    return this.queue.length === 0;
  }

  /** Paints what will be looked at soon. */
  prepare(key: string, scale: number, load: () => Promise<Artwork>) {
    if (this.all.has(key)) return;
    const nobody = () => {};
    this.leave(this.use(key, scale, load, nobody), nobody);
  }

  leave(painting: Painting, viewer: Viewer) {
    painting.viewers.delete(viewer);
    if (painting.viewers.size === 0) painting.idleSince = clock.steady();
  }

  /** A frame's share of the work; `seconds` have passed since the last one. */
  work(seconds: number) {
    const now = clock.steady();
    if (now - this.swept > 5000) this.sweep(now);
    const haste = curtain.coversAll ? MOST_HASTE : HASTE;
    const budget = curtain.isInHaste ? haste : seconds * 1000 * SHARE;
    do {
      const next = this.queue.shift();
      if (!next) return;
      this.paint(next.painting, next.artwork);
    } while (clock.steady() - now < budget);
  }

  /** The graphics card lost everything: whoever looks asks again. */
  forget() {
    const viewers = [...this.all.values()].flatMap((painting) => [...painting.viewers]);
    for (const painting of this.all.values()) this.drop(painting);
    for (const viewer of viewers) viewer();
  }

  private async fetch(painting: Painting) {
    try {
      const artwork = await painting.load();
      if (this.all.get(painting.key) !== painting) return;
      if (!this.queue.some((next) => next.painting === painting)) this.queue.push({ painting, artwork });
    } catch (error) {
      reportError(error);
      setTimeout(() => this.fetchAgain(painting), PAUSE);
    }
  }

  private fetchAgain(painting: Painting) {
    if (painting.viewers.size > 0) void this.fetch(painting);
    else if (!painting.texture) this.drop(painting);
  }

  private paint(painting: Painting, artwork: Artwork) {
    const { width, height } = artwork;
    const scale = Math.min(
      painting.wanted,
      LONGEST_SIDE / Math.max(width, height),
      Math.sqrt(MOST_PIXELS / (width * height)),
    );
    if (this.all.get(painting.key) !== painting || scale <= painting.scale) return;
    const { context } = this;
    const { canvas } = context;
    canvas.width = Math.max(1, Math.ceil(width * scale));
    canvas.height = Math.max(1, Math.ceil(height * scale));
    context.scale(canvas.width / width, canvas.height / height);
    artwork.draw(context, scale);
    const source = new ImageSource({
      resource: canvas,
      alphaMode: "premultiply-alpha-on-upload",
      autoGenerateMipmaps: artwork.shrinks ?? false,
      autoGarbageCollect: false,
    });
    this.renderer.texture.initSource(source);
    // The canvas goes on to the next picture; the pixels are on the graphics card now.
    (source as { resource: unknown }).resource = undefined;
    painting.texture?.destroy(true);
    painting.texture = new Texture({ source });
    painting.scale = scale;
    for (const viewer of [...painting.viewers]) viewer();
  }

  private sweep(now: number) {
    this.swept = now;
    const unseen = [...this.all.values()].filter(({ viewers }) => viewers.size === 0);
    unseen.sort((a, b) => b.idleSince - a.idleSince);
    let pixels = 0;
    for (const painting of unseen) {
      const { width = 0, height = 0 } = painting.texture?.source ?? {};
      pixels += width * height;
      if (pixels > MOST_UNSEEN && now - painting.idleSince > KEEP) this.drop(painting);
    }
  }

  private drop(painting: Painting) {
    painting.texture?.destroy(true);
    painting.texture = undefined;
    this.all.delete(painting.key);
  }
}
