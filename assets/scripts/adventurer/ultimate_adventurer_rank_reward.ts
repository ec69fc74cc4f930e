import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { parseRankRange } from "#scripts/game_data/tables/rank_ranges";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { getRowImage, showRankRange } from "./rank_icon";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

/** Rewards for a range of ranks. */
@component("ultimate_adventurer_rank_reward")
export class UltimateAdventurerRankReward extends CommonTableCell {
  @ncg("bg:spr") background: Sprite;
  @ncg("medal:spr") medal: Sprite;
  @ncg("rank:lab") rank: Label;
  @ncg("items:scroll") items: ScrollView;
  @ncg("none") none: Node;

  override onDestroy() {
    RewardItemFactory.putFromParent(this.items.content);
    super.onDestroy();
  }

  override updateView(_index: number, { Ranking, Items }: TableRow<"UltimateAdventurerRewardConfigData">) {
    const { first, last } = parseRankRange(Ranking);
    showRankRange(this.rank, this.medal, first, last);
    this.drawItems(Items);
    this.none.active = false;
    this.background.frame = getRowImage(false);
  }

  updateMy() {
    const row = UltimateAdventurerData.getInRankCfg();
    showRankRange(this.rank, this.medal, UltimateAdventurerData.myRank);
    this.drawItems(row?.Items ?? "");
    this.none.active = !row;
    this.background.frame = getRowImage(true);
  }

  private drawItems(encodedItems: string) {
    const parent = this.items.content;
    if (parent) showItems(parent, encodedItems.split(";").filter(Boolean), { scale: 0.72 });
  }
}
