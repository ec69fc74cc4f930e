import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import { sendRequest } from "#scripts/protocol/send_request";
import type { DrawMode } from "./draw_const";
import { parseDrawRewards } from "./draw_rewards";
import { rememberOwnedItems } from "./drawn_items";
import { DollarCoinSpin } from "./zhtw_draw";

/** Seconds between a response and the next draw, so that a quick second tap doesn't draw again. */
const DRAW_DELAY_SECONDS = 1;

interface DrawCardResponse {
  Code?: number;
  Rewards?: unknown;
}

let isLocked = false;

export const DrawMessage = {
  /** Pool of the last draw, including draws for ads and free ones. */
  reqDrawType: "1",

  reqDrawCard(drawType: string, drawMode: DrawMode) {
    return DrawMessage.draw(drawType, () => sendRequest("Draw_Card", { drawType, drawMode }));
  },

  /**
   * Draws from a pool, unless another draw is still running. Resolves to the response of `pay`, or to
   * undefined if there is none. Only one draw can run at a time, however it is paid for. A second tap must
   * not pay again, and the list of results only has space for one draw.
   */
  async draw<DrawnResponse extends DrawCardResponse | undefined>(
    drawType: string,
    pay: () => Promise<DrawnResponse>,
  ) {
    if (isLocked || !DollarCoinSpin.drawSwitch) return undefined;
    isLocked = true;
    DrawMessage.reqDrawType = drawType;
    let pendingSeconds = 0;
    rememberOwnedItems();
    try {
      const response = await holdPopupsDuring(pay());
      // Without a response, the player can try again immediately.
      if (response && (response.Code ?? 0) >= 0) pendingSeconds = DRAW_DELAY_SECONDS;
      // Leave the result to pages that listen for `Draw_Card`, because they show it themselves.
      if (!Notifier.hasVisibleListener("Draw_Card")) showResult(response);
      return response;
    } finally {
      if (pendingSeconds > 0) scheduler.once(DrawMessage, DrawMessage.unlock, pendingSeconds);
      else DrawMessage.unlock();
    }
  },

  unlock() {
    isLocked = false;
  },
};

/** Shows the result in a window. Only call this if no open page shows the result itself. */
function showResult(response: DrawCardResponse | undefined) {
  const rewards = parseDrawRewards(response?.Rewards);
  if (rewards.length > 0) openWindow("zhtw_draw_reward_window", { rewards });
}
