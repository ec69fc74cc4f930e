import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RewardItem } from "#scripts/global/items/reward_item";

/** An item that was drawn. */
@component("draw_reward_item")
export class DrawRewardItem extends BaseComponent {
  updateItem(itemId: number, itemNum: number) {
    const cell = this.getComponent(RewardItem) ?? this.addComponent(RewardItem);
    cell.init({ data: { item: itemId, count: itemNum }, showCount: itemNum > 1 });
  }
}
