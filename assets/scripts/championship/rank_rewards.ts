import type { RankReward } from "#scripts/commons/rewards/arena_reward_item";
import { parseItems } from "#scripts/game_data/tables/items";
import { isInRankRange, parseRankRange } from "#scripts/game_data/tables/rank_ranges";

/** Converts table rows to entries for the list of rewards. `idx` is the player's 0-based rank. */
export const toRankRewards = (rows: readonly { Ranking: string; Items: string }[], idx: number) =>
  rows.map(({ Ranking, Items }): RankReward => {
    const { first, last } = parseRankRange(Ranking);
    const rewards = parseItems(Items).map(({ itemId, count }) => `${itemId}:${count}`);
    return { first, last, rewards, isOwn: isInRankRange(Ranking, idx + 1) };
  });
