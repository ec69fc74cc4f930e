import { Notifier } from "#scripts/client_core/events/notifier";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";

/**
 * Shows the purchased items, and notifies the windows with offers. Every purchase ends here, so the items are
 * shown even if the window that sold them has closed.
 */
export function finishPurchase(ProductId: string, Items: Purchase["Items"]) {
  const rewards = Object.entries(Items)
    .map(([item, count]) => ({ item: Number(item), count }))
    .sort((a, b) => a.item - b.item);
  const show = () => openWindow("reward_show_window", { rewards });
  const purchase: Purchase = { ProductId, Items, rewards, show };
  Notifier.trigger(GameEventType.RECHARGE_SUCCESS, purchase);
  // A listener may have replaced `show`, to present the items in its own way.
  if (rewards.length > 0) queuePopup("loss", purchase.show);
}
