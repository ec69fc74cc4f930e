import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { TreasuryAllRewardItem, type TreasuryChance } from "./treasury_all_reward_item";

/** The title of a treasury, or a row of its rewards. */
export type TreasuryLine = { type: 0; title: string } | { type: 1; data: TreasuryChance[] };

@component("treasury_all_reward_cell")
export class TreasuryAllRewardCell extends CommonTableCell {
  @ncg("title") titleNode: Node;
  @ncg("title.ribbon.title:lab") title: Label;
  @ncg({ list: "item[1-4]", comp: TreasuryAllRewardItem, type: TreasuryAllRewardItem })
  items: TreasuryAllRewardItem[];

  override updateView(_index: number, entry: TreasuryLine) {
    const chances = entry.type === 0 ? [] : entry.data;
    this.titleNode.active = entry.type === 0;
    if (entry.type === 0) this.title.text = entry.title;
    for (const [i, item] of this.items.entries()) {
      item.node.active = i < chances.length;
      if (chances[i]) item.initData(chances[i]);
    }
  }
}
