import type { Texture } from "pixi.js";
import { arrivals } from "../arrivals";
import type { Visual } from "../visual";
import type { Artwork } from "./artwork";
import { finenessAt } from "./density";
import { Painter } from "./painter";
import type { Painting } from "./paintings";
import { studio } from "./studio";

/** Draws with a texture that must be painted first, and releases it when it is no longer needed. */
export abstract class PaintedPainter<V extends Visual> extends Painter<V> {
  private painting: Painting | undefined;
  private readonly again = () => this.visual.redraw();

  /** Returns undefined while the texture isn't painted yet; `draw` is called again when it is. */
  protected look(key: string, load: () => Promise<Artwork>, stretch?: number): Texture | undefined {
    const fineness = finenessAt(this.view.node, stretch);
    const painting = studio.paintings.use(key, fineness, load, this.again);
    if (painting !== this.painting) this.rest();
    this.painting = painting;
    if (painting.texture) arrivals.end(this);
    else arrivals.expect(this, this.view.node);
    return painting.texture;
  }

  override rest() {
    if (this.painting) studio.paintings.leave(this.painting, this.again);
    arrivals.end(this);
    this.painting = undefined;
  }
}
