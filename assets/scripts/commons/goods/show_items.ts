import type { Node } from "#engine/node";
import type { CellOptions } from "#scripts/global/items/reward_base";
import type { RewardSource } from "#scripts/global/items/reward_entry";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";

/** Replaces the item cells in a container with new ones, in order. They are destroyed with their screen. */
export function showItems(
  parent: Node,
  items: RewardSource | readonly RewardSource[],
  options: Omit<CellOptions, "parent" | "data"> = {},
) {
  RewardItemFactory.putFromParent(parent);
  RewardItemFactory.createItems(items, { ...options, parent });
}
