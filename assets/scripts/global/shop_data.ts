import { bus } from "#scripts/client_core/business";

/** What the shop sells for money. */
export interface ProductRow {
  productId: string;
  price: number;
  us_price: number;
  displayName: string;
  /** "itemId:count", one for each reward. */
  content: string[];
}

/** The shop's catalogue; it loads with its feature. */
interface ShopData {
  getProductInfo(productId: string): ProductRow | undefined;
  canBuyProduct(productId: string): boolean;
  getCanBuyShopsByStoreId(storeId: number | string): string[];
  getProductBuyCount(productId: string): number;
  /** Below 0 when there is no limit. */
  getProductMaxBuy(productId: string): number;
  getProductShowPrice(product: ProductRow): string;
}

export const shop = () => bus.getModule("ShopData" as string, false) as ShopData | undefined;
