import { Notifier } from "#scripts/client_core/events/notifier";
import type { Purchase } from "#scripts/global/facts/event_payloads";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ask } from "#scripts/protocol/ask";
import { purchaseOf } from "./purchase_rewards";

let isPaying = false;

/**
 * Buys a product with token coins, one at a time: a second tap must not pay twice. `onPaid` runs before everybody
 * hears of the purchase, and all of that also when the window that asked is gone by then.
 */
export async function payWithCoins(productId: string, onPaid: () => void) {
  if (isPaying) return false;
  isPaying = true;
  const { Code, Items } = await ask("GameTokenBuyProduct", { ProductId: productId });
  isPaying = false;
  if (Code || !Items) return false;
  onPaid();
  Notifier.trigger(GameEventType.RECHARGE_SUCCESS, purchaseOf(productId, Items as Purchase["Items"]));
  return true;
}
