export interface ItemCount {
  itemId: number;
  count: number;
}

/** Reads "id:count,id:count", or a list of such texts. */
export function parseItems(items: string | readonly string[]): ItemCount[] {
  const entries = [items].flat().flatMap((text) => text.split(","));
  return entries.filter(Boolean).map((entry) => {
    const [itemId, count] = entry.split(":");
    return { itemId: Number.parseInt(itemId, 10), count: Number.parseInt(count, 10) };
  });
}
