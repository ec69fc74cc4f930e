import { Rectangle } from "pixi.js";
import type { Still } from "../widgets/still";
import { density } from "./density";
import { Painter, painter } from "./painter";

/** What is held still lies behind something, where half as fine is fine enough. */
const FINENESS = 0.5;

class StillPainter extends Painter<Still> {
  draw() {
    const { view } = this;
    if (this.visual.held === view.isCachedAsTexture) return;
    const { x, y, width, height } = view.node.box;
    view.boundsArea = new Rectangle(x, -y - height, width, height);
    view.cacheAsTexture(this.visual.held && { resolution: density.zoom * FINENESS });
  }

  override rest() {
    this.view.cacheAsTexture(false);
  }
}

painter("still", StillPainter);
