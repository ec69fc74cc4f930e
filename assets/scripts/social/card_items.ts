import type { Node } from "#engine/node";
import type { GameGoods } from "#scripts/entity/roster_records";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";

/**
 * Shows an item, pet or skill of another player. Taps are disabled, because they would open the details of
 * the player's own item.
 */
export function showCardItem(parent: Node, { ID: itemId }: GameGoods, scale = 1) {
  const data = { itemId, count: 0, level: 0 };
  const options = { isPool: true, showOther: false, noClick: true, showCount: false, scale };
  RewardItemFactory.createItems(data, { parent, ...options });
}
