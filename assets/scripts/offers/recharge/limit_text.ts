import { type Product, ShopData } from "#scripts/commons/shop/shop_data";

/** Text with the number of purchases made and allowed. */
export const getLimitText = ({ productId, cycle_count }: Product) =>
  `i18n_8000755(${ShopData.getProductBuyCount(productId)}/${cycle_count})`;
