import type { GamePlayer } from "#scripts/entity/game_player";
import { StoreConfigData } from "#scripts/game_data/tables/shop_tables";
import { loaded } from "../tables";

const stores = new StoreConfigData(loaded.StoreConfigData);

/** What an event sells for money. */
export const productsOf = (store: number) => stores.getProductsByStoreId(store);

/** With a new run of its event, a store sells everything once more. */
export function sellAnew({ ProductMgr }: GamePlayer, store: number) {
  const products = productsOf(store).map(({ productId }) => productId);
  for (const bought of ProductMgr.values()) if (products.includes(bought.ProductId)) bought.BuyCount = 0;
}
