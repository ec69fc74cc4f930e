import { ask } from "#scripts/protocol/ask";
import type { DrawMode } from "./draw_const";

/** After an answer there are no two draws within so many seconds; the page that shows the answer sees to it. */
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
    // Without an answer no page will unlock it.
    if (Code !== undefined && Code < 0) isLocked = false;
  },

  unlock(_protoId?: number) {
    isLocked = false;
  },
};
