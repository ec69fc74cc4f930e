import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { ClaimState } from "#scripts/global/items/reward_base";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { LuckyCardData } from "./lucky_card_data";

/** One day of a lucky card, with its rewards. */
@component("lucky_card_all_rewards_item")
export class LuckyCardAllRewardsItem extends CommonTableCell {
  @ncg("title:lab") title: Label;
  @ncg("rewards") rewards: Node;

  override updateView(index: number, { cardType, content }: TableRow<"GoodLuckConfigData">) {
    this.title.text = `i18n_973(${index + 1})`;
    const isTaken = index < LuckyCardData.getReceiveCount(cardType);
    showItems(this.rewards, LuckyCardData.transformRewards(content), {
      scale: 0.8,
      state: isTaken ? ClaimState.Received : ClaimState.Normal,
    });
  }
}
