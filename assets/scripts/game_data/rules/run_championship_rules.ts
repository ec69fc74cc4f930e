import type { ItemCount } from "../tables/items";

/** What a place wins, as its table has it: "11011001,50;11012001,5". */
export function readPrize(items: string): ItemCount[] {
  const entries = items.split(";").filter(Boolean);
  return entries.map((entry) => {
    const [itemId, count] = entry.split(",").map(Number);
    return { itemId, count };
  });
}
