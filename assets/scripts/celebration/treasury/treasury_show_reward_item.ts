import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";

export interface DrawnReward {
  item: number;
  count: number;
  /** Whether rays of light are shown behind the reward. */
  flash: boolean;
}

@component("treasury_show_reward_item")
export class TreasuryShowRewardItem extends BaseComponent {
  @ncg("reward") reward: Node;
  @ncg("flash") flash: Node;

  initData({ item, count, flash }: DrawnReward) {
    this.flash.active = flash;
    showItems(this.reward, { item, count });
  }
}
