import { Rectangle } from "pixi.js";
import { pendingLoads } from "../pending_loads";
import { scheduler } from "../scheduler";
import { screenReveal } from "../screen_reveal";
import type { Still } from "../widgets/still";
import { density } from "./density";
import { Painter, registerPainter } from "./painter";

/** Resolution of a frozen view, as a share of the normal one. It is in the background, so half is enough. */
const RESOLUTION_SHARE = 0.5;
/** Maximum number of frames to wait until a new screen in front has frozen the display. */
const SCREEN_START_FRAMES = 3;

const frozenPainters = new Set<StillPainter>();

/**
 * Releases frozen views after the graphics card has lost them. They freeze again when their images are back.
 */
export function unfreezeViews() {
  for (const still of [...frozenPainters]) {
    still.suspend();
    still.visual.redraw();
  }
}

class StillPainter extends Painter<Still> {
  private waitedFrames = 0;

  draw() {
    const { view, visual } = this;
    if (!visual.frozen) return this.suspend();
    if (view.isCachedAsTexture) return;
    // Wait for a new screen in front to freeze the display. The last frame before that stays visible, and
    // would otherwise show this view at its lower resolution.
    if (!screenReveal.isDisplayFrozen && this.waitedFrames++ < SCREEN_START_FRAMES)
      return scheduler.once(this, this.drawLater);
    // Wait until everything has loaded, because the rest would be missing as long as the view is frozen.
    if (!pendingLoads.isComplete(view.node)) return scheduler.once(this, this.drawLater);
    const { x, y, width, height } = view.node.box;
    view.boundsArea = new Rectangle(x, -y - height, width, height);
    view.cacheAsTexture({ resolution: density.pixelsPerUnit * RESOLUTION_SHARE });
    frozenPainters.add(this);
  }

  private drawLater() {
    this.visual.redraw();
  }

  override suspend() {
    scheduler.unschedule(this, this.drawLater);
    frozenPainters.delete(this);
    this.waitedFrames = 0;
    this.view.cacheAsTexture(false);
  }
}

registerPainter("still", StillPainter);
