import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import { StoreConfigData } from "#scripts/game_data/tables/shop_tables";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { TOKEN_COIN_ID } from "../items";
import { loadedTables } from "../tables";

export type Product = TableRow<"ProductsConfigData">;

/** All products that are sold for money, by `productId`. */
export const products = new ConfigData(loadedTables.ProductsConfigData, "productId");

const stores = new StoreConfigData(loadedTables.StoreConfigData);

/** Returns the products on a page of the shop, or of an event. */
export const getProducts = (store: number | string) => stores.getProductsByStoreId(store);

/** Returns how often and when a player has bought a product, or undefined if they haven't. */
export const findPurchase = ({ ProductMgr }: GamePlayer, productId: string) =>
  ProductMgr.get(products.getField(productId, "ID") ?? 0);

export const isSoldOut = (record: GamePlayer, { productId, cycle_count }: Product) =>
  cycle_count >= 0 && (findPurchase(record, productId)?.BuyCount ?? 0) >= cycle_count;

/**
 * Whether the product contains token coins. `countRecharge` and `creditWelfares` skip it, and count the
 * products bought with the coins instead.
 */
export const hasTokenCoins = ({ content }: Product) =>
  parseItems(content).some(({ itemId }) => itemId === TOKEN_COIN_ID);
