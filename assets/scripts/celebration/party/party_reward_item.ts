import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ScrollView } from "#engine/widgets/scroll_view";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { PartyData } from "./party_data";

const MEDAL_COUNT = 3;
const TILE_SCALE = 0.76;

/** Rewards for a range of ranks. */
@component("party_reward_item")
export class PartyRewardItem extends CommonTableCell {
  static override readonly values = ["spfRank"];

  @ncg("selfBg") selfBg: Node;
  @ncg({ path: "rank", type: "Sprite" }) rankImage: Sprite;
  @ncg("rank:lab") rankLabel: Label;
  @ncg({ path: "scroll", type: "ScrollView" }) scroll: ScrollView;
  @ncg("scroll.view.content") items: Node;
  /** Background images of the rank: the plain one first, then the medals. */
  spfRank: string[] = [];

  override updateView(index: number, { RankSart, RankEnd, Items }: TableRow<"PartyRankConfigData">) {
    const isSingle = RankSart === RankEnd;
    const hasMedal = index < MEDAL_COUNT;
    this.selfBg.active = RankSart <= PartyData.self && PartyData.self <= RankEnd;
    this.rankImage.node.active = isSingle;
    this.rankImage.frame = this.spfRank[hasMedal ? index + 1 : 0];
    this.rankImage.node.scale = hasMedal ? 1 : 0.8;
    this.rankLabel.node.active = !hasMedal;
    this.rankLabel.text = isSingle ? RankSart : `${RankSart}~${RankEnd}`;
    this.scroll.scrollToLeft();
    showItems(this.items, Items, { scale: TILE_SCALE });
  }
}
