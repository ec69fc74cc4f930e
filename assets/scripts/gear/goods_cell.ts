import type { Node } from "#engine/node";
import type { GameGoods } from "#scripts/entity/roster_records";
import type { RewardBase } from "#scripts/global/items/reward_base";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";

/** A "goods_item" also tells the kind of the item, which helps only where the others are of another one. */
type Cell = "reward_item" | "goods_item";

/** Shows an item in its place, with its level once the player has it; grey until then. */
export function showGoods(place: Node, item: number, owned?: GameGoods, name: Cell = "reward_item") {
  const data = { item, count: 1, level: owned?.Level, isGray: !owned };
  const options = { parent: place, data, noClick: true, showCount: false };
  const cell = place.getChildByName(name)?.getComponent<RewardBase>(name);
  if (cell) return cell.init(options);
  // One that still loads would come as well.
  RewardItemFactory.putFromParent(place);
  RewardItemFactory.createItem(options, name === "goods_item");
}
