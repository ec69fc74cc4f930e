import { clock } from "#engine/clock";
import type { Player } from "#server/game/player";

/** Makes a shop due for a restock, which ends a large discount on all items. */
export function endBargains({ record }: Player, shopId: number) {
  const shop = record.ShopMgr.get(shopId);
  if (!shop) throw new Error(`nobody has been in shop ${shopId}`);
  shop.NextRefreshTime = clock.now();
  for (const goods of shop.CircleStats.values()) goods.RandomDiscount = 0.1;
}
