import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ClaimState } from "#scripts/global/items/reward_base";
import { RewardItem } from "#scripts/global/items/reward_item";
import type { DrawReward } from "./draw_rewards";
import { isBetterGear, isNewItem } from "./drawn_items";

/** An item that was drawn, marked if it is new or better than what the player wears. */
@component("draw_reward_item")
export class DrawRewardItem extends BaseComponent {
  @ncg("new") newTag: Node;
  @ncg("better") betterMark: Node;

  /**
   * Shows the item. `isFirst` tells whether this is its first copy in the draw, because only that one is
   * marked as new or better. `isBest` makes the item glow.
   */
  updateItem({ itemId, itemNum }: DrawReward, { isFirst, isBest }: { isFirst: boolean; isBest: boolean }) {
    this.initParse();
    const cell = this.getComponent(RewardItem) ?? this.addComponent(RewardItem);
    const state = isBest ? ClaimState.CanReceive : ClaimState.Normal;
    cell.init({ data: { item: itemId, count: itemNum }, state });
    this.betterMark.active = isFirst && isBetterGear(itemId);
    this.newTag.active = isFirst && !this.betterMark.active && isNewItem(itemId);
  }
}
