import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showItems } from "#scripts/commons/goods/show_items";
import { gamedata_first_multi_recharge } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { claim } from "#scripts/game_data/claim";

const REWARD_SCALE = 0.82;
const DAY_PATTERN = "bg_item[0-2]";

/** A tier of the first recharge, with the rewards for each of its three days. */
@component("first_multi_recharge_item")
export class FirstMultiRechargeItem extends BaseComponent {
  @ncg({ list: `${DAY_PATTERN}.rewards`, type: "Node" }) rewards: Node[];
  @ncg({ list: `${DAY_PATTERN}.mask`, type: "Node" }) masks: Node[];
  @ncg({ list: `${DAY_PATTERN}.received`, type: "Node" }) marks: Node[];
  @ncg({ list: `${DAY_PATTERN}.claim:but`, type: "Node" }) buttons: Node[];
  @ncg({ list: `${DAY_PATTERN}.redpoint`, type: "Node" }) redpoints: Node[];
  private productId = "";

  updateView(productId: string) {
    if (productId !== this.productId) this.showRewards(productId);
    this.productId = productId;
    const tiers = gamedata_first_multi_recharge;
    for (const day of this.rewards.keys()) {
      const isReceived = tiers.isRecived(productId, day);
      const isClaimable = tiers.canGet(productId, day) && !isReceived;
      for (const node of [this.masks[day], this.marks[day]]) node.active = isReceived;
      for (const node of [this.buttons[day], this.redpoints[day]]) node.active = isClaimable;
    }
  }

  private showRewards(productId: string) {
    const tiers = gamedata_first_multi_recharge;
    for (const [day, { Rewards }] of tiers.createItemList(productId).entries()) {
      const parent = this.rewards[day];
      showItems(parent, tiers.initSplitRewards(Rewards), { scale: REWARD_SCALE });
    }
  }

  @ccg([
    { node: "bg_item0.claim:but", customEventData: 1 },
    { node: "bg_item1.claim:but", customEventData: 2 },
    { node: "bg_item2.claim:but", customEventData: 3 },
  ])
  onClickClaim(_event: unknown, Day: number) {
    void claim("Get_Muilt_Recharge_Rewards", { ProId: this.productId, Day });
  }
}
