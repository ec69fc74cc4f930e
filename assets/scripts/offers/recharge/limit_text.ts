import { type Product, ShopData } from "#scripts/commons/shop/shop_data";

/** How many the player has bought, of how many. */
export const limitOf = ({ productId, cycle_count }: Product) =>
  `i18n_8000755(${ShopData.getProductBuyCount(productId)}/${cycle_count})`;
