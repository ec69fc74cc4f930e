import { finishPurchase } from "#scripts/commons/shop/finish_purchase";
import { CONNECTION_LOST } from "#scripts/protocol/ask";
import { askOnce } from "#scripts/protocol/ask_once";

/**
 * Buys a product with token coins: a second tap must not pay twice. `close` takes the question away before everybody
 * hears of the purchase, and all of that also when the window that asked is gone by then.
 */
export async function payWithCoins(productId: string, close: () => void) {
  const answer = await askOnce("GameTokenBuyProduct", { ProductId: productId });
  // It may have been paid all the same: left standing, the question would be answered once more.
  if (answer?.Code === CONNECTION_LOST) close();
  if (!answer || answer.Code || !answer.Items) return false;
  close();
  finishPurchase(productId, answer.Items);
  return true;
}
