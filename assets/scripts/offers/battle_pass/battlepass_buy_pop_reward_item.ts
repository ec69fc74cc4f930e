import { component } from "#engine/component";
import type { RewardEntry } from "#scripts/global/items/reward_entry";
import { RewardItem } from "#scripts/global/items/reward_item";

/** One reward included in a pass. */
@component("battlepass_buy_pop_reward_item")
export class BattlepassBuyPopRewardItem extends RewardItem {
  initData(data: RewardEntry) {
    this.init({ data });
  }
}
