import { Notifier } from "#scripts/client_core/events/notifier";
import { reportPurchase } from "#scripts/commons/rewards/lost_results";
import type { Purchase } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";

/**
 * Shows the purchased items, and notifies the windows with offers. Every purchase ends here, so the items are
 * shown even if the window that sold them has closed. A message confirms a purchase without items, such as a
 * first recharge, whose rewards are claimed day by day.
 */
export function finishPurchase(ProductId: string, Items: Purchase["Items"]) {
  const rewards = Object.entries(Items)
    .map(([item, count]) => ({ item: Number(item), count }))
    .sort((a, b) => a.item - b.item);
  const showItems = () => openWindow("reward_show_window", { rewards });
  const show = rewards.length > 0 ? showItems : reportPurchase;
  const purchase: Purchase = { ProductId, Items, rewards, show };
  Notifier.trigger(GameEventType.RECHARGE_SUCCESS, purchase);
  // A listener may have replaced `show`, to present the purchase in its own way.
  queuePopup("loss", purchase.show);
}
