import type { ItemCount } from "#scripts/game_data/tables/items";

export const GEM_ID = 11011001;
export const COIN_ID = 11011002;
/** ID of token coins, which are bought with money, and accepted instead of it. */
export const TOKEN_COIN_ID = 11011007;
export const EXPERIENCE_CRYSTAL_ID = 11012001;
export const TALENT_POINT_ID = 11022001;
export const BREAKTHROUGH_POINT_ID = 11022002;

/** Parses the flat lists in tables, such as those of quests and mails: id, count, id, count. */
export function parseItemPairs(flat: readonly number[]): ItemCount[] {
  return flat.flatMap((itemId, index) => (index % 2 === 0 ? [{ itemId, count: flat[index + 1] }] : []));
}
