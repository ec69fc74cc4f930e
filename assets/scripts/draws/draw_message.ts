import { scheduler } from "#engine/scheduler";
import { ask } from "#scripts/protocol/ask";
import type { DrawMode } from "./draw_const";

/** Seconds between an answer and the next draw. */
const REST = 1;

let isLocked = false;

export const DrawMessage = {
  /** The pool of the last draw, however it was paid. */
  reqDrawType: "1",

  /** One draw at a time: a second tap must not pay once more. */
  async reqDrawCard(drawType: string, drawMode: DrawMode) {
    DrawMessage.reqDrawType = drawType;
    if (isLocked) return;
    isLocked = true;
    const { Code } = await ask("Draw_Card", { drawType, drawMode });
    // Without an answer there is nothing to rest from.
    if (Code !== undefined && Code < 0) DrawMessage.unlock();
    else scheduler.once(DrawMessage, DrawMessage.unlock, REST);
  },

  unlock() {
    isLocked = false;
  },
};
