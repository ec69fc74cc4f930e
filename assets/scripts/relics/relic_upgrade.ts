import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataRemains } from "./gamedata_remains";

/** One tap raises a relic by so many levels, as far as the material reaches. */
const MOST = 10;

/** What the next tap brings and costs; nothing for a relic that is missing or can't be raised. */
export function nextLevels(id: number) {
  const relic = GameDataRemains.getBagInfoById(id);
  const type = GameDataRemains.getInfoById(id)?.MainType ?? 0;
  const priceAt = (level: number) => GameDataRemains.getCostInfo(type, level)?.Consume ?? [];
  if (!relic) return undefined;
  const [itemId, first] = priceAt(relic.Level);
  if (first === undefined) return undefined;
  const held = GameDataPlayer.getItemCount(itemId);
  let count = 1;
  let cost = first;
  for (; count < MOST; count++) {
    const [, price] = priceAt(relic.Level + count);
    if (price === undefined || cost + price > held) break;
    cost += price;
  }
  return { itemId, count, cost, canPay: cost <= held };
}
