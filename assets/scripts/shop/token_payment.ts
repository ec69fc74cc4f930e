import { finishPurchase } from "#scripts/commons/shop/finish_purchase";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/**
 * Buys a product with token coins. Ignores a second tap, so that the player doesn't pay twice. `close` closes
 * the window that asks for the payment. It is called before the purchase is announced, even if the player has
 * already closed that window.
 */
export async function payWithCoins(productId: string, close: () => void) {
  const response = await sendRequestOnce("GameTokenBuyProduct", { ProductId: productId });
  // Close the window: the payment may have succeeded, and the player might pay again.
  if (response?.Code === CONNECTION_LOST) close();
  if (!response || response.Code || !response.Items) return false;
  close();
  finishPurchase(productId, response.Items);
  return true;
}
