import type { ItemCount } from "#scripts/game_data/tables/items";

export const GEM = 11011001;
export const COIN = 11011002;
/** Bought with money, and accepted instead of it. */
export const TOKEN_COIN = 11011007;
export const EXPERIENCE_CRYSTAL = 11012001;
export const TALENT_POINT = 11022001;
export const BREAKTHROUGH_POINT = 11022002;

/** Parses the flat lists of the quest and mail tables: id, count, id, count. */
export function readItemPairs(flat: readonly number[]): ItemCount[] {
  return flat.flatMap((itemId, index) => (index % 2 === 0 ? [{ itemId, count: flat[index + 1] }] : []));
}
