import type { Node } from "#engine/node";
import type { GameGoods } from "#scripts/entity/roster_records";
import type { RewardBase } from "#scripts/global/items/reward_base";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";

/** A "goods_item" also has a small icon for the kind of the item, such as weapon or pet. */
type CellName = "reward_item" | "goods_item";

/** Shows an item, with its level if the player owns it, otherwise in gray. */
export function showItemWithLevel(
  holder: Node,
  item: number,
  ownedItem?: GameGoods,
  cellName: CellName = "reward_item",
) {
  const data = { item, count: 1, level: ownedItem?.Level, isGray: !ownedItem };
  const options = { parent: holder, data, noClick: true, showCount: false };
  const cell = holder.getChildByName(cellName)?.getComponent<RewardBase>(cellName);
  if (cell) return cell.init(options);
  // Empty the holder first. This also cancels a cell that is still loading.
  RewardItemFactory.putFromParent(holder);
  RewardItemFactory.createItem(options, cellName === "goods_item");
}
