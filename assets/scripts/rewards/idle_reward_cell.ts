import { component } from "#engine/component";
import type { ItemStack } from "#scripts/game_data/item_stacks";
import { RewardItem } from "#scripts/global/items/reward_item";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** An item of the AFK Rewards. */
@component("idle_reward_item")
export class IdleRewardItem extends RewardItem {
  initData({ ItemId, Count }: ItemStack) {
    this.init({ data: { item: ItemId, count: Number(Count) } });
  }
}

/** A row of four items. */
@component("idle_reward_cell")
export class IdleRewardCell extends CommonTableCell {
  override readonly item_name = "idle_reward_item";
}
