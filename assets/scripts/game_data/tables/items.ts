export interface ItemCount {
  itemId: number;
  count: number;
}

/**
 * Parses "id:count,id:count" or "id,count;id,count", the formats of the tables, or a list of such strings.
 */
export function parseItems(items: string | readonly string[]): ItemCount[] {
  return [items].flat().flatMap((text) => {
    const [between, within] = text.includes(":") ? [",", ":"] : [";", ","];
    const entries = text.split(between).filter(Boolean);
    return entries.map((entry) => {
      const [itemId, count] = entry.split(within);
      return { itemId: Number.parseInt(itemId, 10), count: Number.parseInt(count, 10) };
    });
  });
}
