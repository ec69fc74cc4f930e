import type { PlaceReward } from "#scripts/commons/rewards/arena_reward_item";
import { parseItems } from "#scripts/game_data/tables/items";
import { isAmong, readPlaces } from "#scripts/game_data/tables/places";

/** The rewards of a table as the list of rewards shows them; `idx` is the player's own place, from 0. */
export const placeRewards = (rows: readonly { Ranking: string; Items: string }[], idx: number) =>
  rows.map(({ Ranking, Items }): PlaceReward => {
    const { first, last } = readPlaces(Ranking);
    const rewards = parseItems(Items).map(({ itemId, count }) => `${itemId}:${count}`);
    return { first, last, rewards, isOwn: isAmong(Ranking, idx + 1) };
  });
