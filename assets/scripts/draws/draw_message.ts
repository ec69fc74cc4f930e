import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { openWindow } from "#scripts/global/windows/open_window";
import { drawInPeace } from "#scripts/global/windows/turns";
import { ask } from "#scripts/protocol/ask";
import type { DrawMode } from "./draw_const";
import { sortRewards } from "./draw_rewards";
import { rememberGoods } from "./drawn_goods";
import { DollarCoinSpin } from "./zhtw_draw";

/** Seconds between an answer and the next draw. */
const REST = 1;

interface Drawn {
  Code?: number;
  Rewards?: unknown;
}

let isLocked = false;

export const DrawMessage = {
  /** The pool of the last draw, however it was paid. */
  reqDrawType: "1",

  reqDrawCard(drawType: string, drawMode: DrawMode) {
    return DrawMessage.draw(drawType, () => ask("Draw_Card", { drawType, drawMode }));
  },

  /**
   * One draw at a time, whether gems, tickets or an ad pay for it: a second tap must not pay once more, and two
   * results would share one list. Nothing comes back when there was no draw.
   */
  async draw<Answer extends Drawn | undefined>(drawType: string, pay: () => Promise<Answer>) {
    if (isLocked || !DollarCoinSpin.drawSwitch) return undefined;
    isLocked = true;
    DrawMessage.reqDrawType = drawType;
    let rest = 0;
    rememberGoods();
    try {
      const answer = await drawInPeace(pay());
      // Without an answer there is nothing to rest from.
      if (answer && (answer.Code ?? 0) >= 0) rest = REST;
      // Each page presents by itself what was drawn.
      if (!Notifier.isSeen("Draw_Card")) showDrawn(answer);
      return answer;
    } finally {
      if (rest > 0) scheduler.once(DrawMessage, DrawMessage.unlock, rest);
      else DrawMessage.unlock();
    }
  },

  unlock() {
    isLocked = false;
  },
};

/** The player has left the page before the answer came; what he has won is still his to see. */
function showDrawn(answer: Drawn | undefined) {
  const rewards = sortRewards(answer?.Rewards);
  if (rewards.length > 0) openWindow("zhtw_draw_reward_window", { rewards });
}
