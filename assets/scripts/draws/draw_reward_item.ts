import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { RewardItem } from "#scripts/global/items/reward_item";
import { isBetter, isNew } from "./drawn_goods";

/** An item that was drawn, and whether that is something special to this player. */
@component("draw_reward_item")
export class DrawRewardItem extends BaseComponent {
  @ncg("new") newTag: Node;
  @ncg("better") better: Node;

  updateItem(itemId: number, itemNum: number) {
    this.initParse();
    const cell = this.getComponent(RewardItem) ?? this.addComponent(RewardItem);
    cell.init({ data: { item: itemId, count: itemNum }, showCount: itemNum > 1 });
    this.better.active = isBetter(itemId);
    this.newTag.active = !this.better.active && isNew(itemId);
  }
}
