import { finishPurchase } from "#scripts/commons/shop/finish_purchase";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";

/**
 * Buys a product with token coins. A second tap is ignored, so that it can't pay twice. `close` removes the
 * question before the purchase is announced. This also works if the window that asked has been closed in the
 * meantime.
 */
export async function payWithCoins(productId: string, close: () => void) {
  const response = await sendRequestOnce("GameTokenBuyProduct", { ProductId: productId });
  // The payment may have succeeded, so close the question: the player might pay again.
  if (response?.Code === CONNECTION_LOST) close();
  if (!response || response.Code || !response.Items) return false;
  close();
  finishPurchase(productId, response.Items);
  return true;
}
