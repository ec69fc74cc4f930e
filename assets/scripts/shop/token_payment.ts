import { Notifier } from "#scripts/client_core/events/notifier";
import { purchaseOf } from "#scripts/commons/goods/purchase_rewards";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ask } from "#scripts/protocol/ask";
import { once } from "#scripts/protocol/once";

/**
 * Buys a product with token coins, one at a time: a second tap must not pay twice. `onPaid` runs before everybody
 * hears of the purchase, and all of that also when the window that asked is gone by then.
 */
export async function payWithCoins(productId: string, onPaid: () => void) {
  const answer = await once(payWithCoins, () => ask("GameTokenBuyProduct", { ProductId: productId }));
  if (!answer || answer.Code || !answer.Items) return false;
  onPaid();
  Notifier.trigger(GameEventType.RECHARGE_SUCCESS, purchaseOf(productId, answer.Items));
  return true;
}
