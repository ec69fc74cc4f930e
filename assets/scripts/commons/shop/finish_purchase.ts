import { Notifier } from "#scripts/client_core/events/notifier";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";

/**
 * Completes every purchase: shows the purchased items once, even if the window that sold them has closed by
 * then. Windows with offers only refresh them.
 */
export function finishPurchase(ProductId: string, Items: Purchase["Items"]) {
  const rewards = Object.entries(Items)
    .map(([item, count]) => ({ item: Number(item), count }))
    .sort((a, b) => a.item - b.item);
  const show = () => openWindow("reward_show_window", { rewards });
  const purchase: Purchase = { ProductId, Items, rewards, show };
  Notifier.trigger(GameEventType.RECHARGE_SUCCESS, purchase);
  if (rewards.length > 0) queuePopup("loss", purchase.show);
}
