import type { PlaceReward } from "#scripts/arena/arena_reward_item";
import { readPrize } from "#scripts/game_data/rules/run_championship_rules";

/** The rewards of a table as the list of rewards shows them; `idx` is the player's own place, from 0. */
export const placeRewards = (rows: readonly { Ranking: string; Items: string }[], idx: number) =>
  rows.map(({ Ranking, Items }): PlaceReward => {
    const [first, last = first] = Ranking.split(",").map(Number);
    const rewards = readPrize(Items).map(({ itemId, count }) => `${itemId}:${count}`);
    return { first, last, rewards, isOwn: first <= idx + 1 && idx + 1 <= last };
  });
