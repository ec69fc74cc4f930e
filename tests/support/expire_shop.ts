import { clock } from "#engine/clock";
import type { Player } from "#server/game/player";

/** Makes a shop due for a restock. Its current items get a large discount, which the restock ends. */
export function expireShop({ record }: Player, shopId: number) {
  const shop = record.ShopMgr.get(shopId);
  if (!shop) throw new Error(`the player has no record of shop ${shopId}: open it first`);
  shop.NextRefreshTime = clock.now();
  for (const item of shop.CircleStats.values()) item.RandomDiscount = 0.1;
}
