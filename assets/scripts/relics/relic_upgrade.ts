import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataRemains } from "./gamedata_remains";

const MAX_LEVELS_PER_TAP = 10;

/**
 * Number and cost of the levels that the next tap adds. Undefined if the relic isn't owned or can't be
 * raised.
 */
export function getNextLevels(id: number) {
  const relic = GameDataRemains.getBagInfoById(id);
  const type = GameDataRemains.getInfoById(id)?.MainType ?? 0;
  const getPrice = (level: number) => GameDataRemains.getCostInfo(type, level)?.Consume ?? [];
  if (!relic) return undefined;
  const [itemId, firstPrice] = getPrice(relic.Level);
  if (firstPrice === undefined) return undefined;
  const ownedCount = GameDataPlayer.getItemCount(itemId);
  let count = 1;
  let cost = firstPrice;
  for (; count < MAX_LEVELS_PER_TAP; count++) {
    const [, price] = getPrice(relic.Level + count);
    if (price === undefined || cost + price > ownedCount) break;
    cost += price;
  }
  return { itemId, count, cost, canPay: cost <= ownedCount };
}
