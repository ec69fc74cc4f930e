import { component } from "#engine/component";
import type { RichText } from "#engine/widgets/rich_text";
import type { ScrollView } from "#engine/widgets/scroll_view";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { formatLayerTitle } from "./layer_title";

/** The rewards of a layer. */
@component("dig_treasure_level_reward_cell")
export class DigTreasureLevelRewardCell extends CommonTableCell {
  @ncg({ path: "title", type: "RichText" }) title: RichText;
  @ncg({ path: "scroll_view", type: "ScrollView" }) list: ScrollView;

  override updateView(index: number, rewards: readonly string[]) {
    this.title.text = formatLayerTitle(index + 1);
    const { content: parent } = this.list;
    if (parent) showItems(parent, rewards, { scale: 0.86 });
  }
}
