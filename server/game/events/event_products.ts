import type { GamePlayer } from "#scripts/entity/game_player";
import type { Player } from "../player";
import { getProducts } from "../shop/products";
import { tables } from "../tables";
import { getEventState } from "./event_times";

/** Events that sell something, with their products. */
const sales = Object.values(tables.ActivityVariableConfigData.getAll()).flatMap((row) => {
  const event = row.function === "stores" && tables.ActivityConfigData.getOne(row.activityID);
  if (!event) return [];
  return [
    {
      event,
      products: row.field1
        .split(",")
        .flatMap(getProducts)
        .map(({ productId }) => productId),
    },
  ];
});

/**
 * Resets the purchase counts of products that were last bought before `start`, so that the next run of an
 * event or the next season sells them again.
 */
export function resetPurchaseCounts({ ProductMgr }: GamePlayer, products: readonly string[], start: number) {
  for (const bought of ProductMgr.values()) {
    const isPast = bought.BuyCount > 0 && bought.BuyTime < start;
    if (isPast && products.includes(bought.ProductId)) bought.BuyCount = 0;
  }
}

export function settle({ record }: Player) {
  for (const { event, products } of sales)
    resetPurchaseCounts(record, products, getEventState(record, event).loopStart);
}
