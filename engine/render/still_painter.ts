import { Rectangle } from "pixi.js";
import { arrivals } from "../arrivals";
import { curtain } from "../curtain";
import { scheduler } from "../scheduler";
import type { Still } from "../widgets/still";
import { density } from "./density";
import { Painter, painter } from "./painter";

/** What is held still lies behind something, where half as fine is fine enough. */
const FINENESS = 0.5;
/** Frames that a screen takes from its first to its curtain. */
const LEAD = 3;

const holding = new Set<StillPainter>();

/** The graphics card lost what is held: it is held anew, once its pictures are there again. */
export function releaseStills() {
  for (const still of [...holding]) {
    still.rest();
    still.visual.redraw();
  }
}

class StillPainter extends Painter<Still> {
  private waited = 0;

  draw() {
    const { view, visual } = this;
    if (!visual.held) return this.rest();
    if (view.isCachedAsTexture) return;
    // The last picture stays until the screen before it is whole, and is to be as fine as ever.
    if (!curtain.coversAll && this.waited++ < LEAD) return scheduler.once(this, this.drawLater);
    // What is not there yet would be missing for as long as it is held.
    if (!arrivals.isWhole(view.node)) return scheduler.once(this, this.drawLater);
    const { x, y, width, height } = view.node.box;
    view.boundsArea = new Rectangle(x, -y - height, width, height);
    view.cacheAsTexture({ resolution: density.zoom * FINENESS });
    holding.add(this);
  }

  private drawLater() {
    this.visual.redraw();
  }

  override rest() {
    scheduler.unschedule(this, this.drawLater);
    holding.delete(this);
    this.waited = 0;
    this.view.cacheAsTexture(false);
  }
}

painter("still", StillPainter);
