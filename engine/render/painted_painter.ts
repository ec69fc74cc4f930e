import type { Texture } from "pixi.js";
import { pendingLoads } from "../pending_loads";
import type { Visual } from "../visual";
import type { Artwork } from "./artwork";
import { getPixelsPerUnit } from "./density";
import { Painter } from "./painter";
import { painterContext } from "./painter_context";
import type { Painting } from "./paintings";

/** Draws with a texture that must be painted first, and releases it when it is no longer needed. */
export abstract class PaintedPainter<V extends Visual> extends Painter<V> {
  private painting: Painting | undefined;
  private readonly redraw = () => this.visual.redraw();

  /** Returns undefined while the texture isn't painted yet; `draw` is called again when it is. */
  protected getTexture(key: string, load: () => Promise<Artwork>, stretch?: number): Texture | undefined {
    const scale = getPixelsPerUnit(this.view.node, stretch);
    const painting = painterContext.paintings.acquire(key, scale, load, this.redraw);
    if (painting !== this.painting) this.suspend();
    this.painting = painting;
    if (painting.texture) pendingLoads.remove(this);
    else pendingLoads.add(this, this.view.node);
    return painting.texture;
  }

  override suspend() {
    if (this.painting) painterContext.paintings.release(this.painting, this.redraw);
    pendingLoads.remove(this);
    this.painting = undefined;
  }
}
