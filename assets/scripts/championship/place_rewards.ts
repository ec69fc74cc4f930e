import type { PlaceReward } from "#scripts/commons/rewards/arena_reward_item";
import { parseItems } from "#scripts/game_data/tables/items";
import { isAmong, readPlaces } from "#scripts/game_data/tables/places";

/** Converts the rewards in a table for the list of rewards. `idx` is the player's rank, from 0. */
export const placeRewards = (rows: readonly { Ranking: string; Items: string }[], idx: number) =>
  rows.map(({ Ranking, Items }): PlaceReward => {
    const { first, last } = readPlaces(Ranking);
    const rewards = parseItems(Items).map(({ itemId, count }) => `${itemId}:${count}`);
    return { first, last, rewards, isOwn: isAmong(Ranking, idx + 1) };
  });
