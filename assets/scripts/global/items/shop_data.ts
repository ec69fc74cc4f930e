import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** What the shop sells for money. */
export interface ProductRow {
  productId: string;
  price: number;
  us_price: number;
  displayName: string;
  /** "itemId:count", one for each reward. */
  content: string[];
}

/** What a product costs in token coins, each of which is worth a hundredth. */
export function coinsFor({ price, us_price }: { price: number | string; us_price: number | string }) {
  const amount = 100 * Number(SystemInfo.useUSDollar ? us_price : price);
  // 100 x 1.1 is a little more than 110, which must not cost a coin.
  return Math.ceil(Number(amount.toFixed(6)));
}
