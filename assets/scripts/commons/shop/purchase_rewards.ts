import type { Purchase } from "#scripts/global/facts/event_payloads";

/** What a purchase has brought, in the order in which every screen shows it. */
export function purchaseOf(ProductId: string, Items: Purchase["Items"]): Purchase {
  const rewards = Object.entries(Items).map(([item, count]) => ({ item: Number(item), count }));
  return { ProductId, Items, rewards: rewards.sort((a, b) => a.item - b.item) };
}
