import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { parseItems } from "#scripts/game_data/tables/items";
import { LAST_RANK } from "#scripts/game_data/tables/rank_ranges";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** Rewards for a range of ranks. */
export interface RankReward {
  first: number;
  /** Last rank of the range. Missing or `LAST_RANK` if the range has no end. */
  last?: number;
  rewards: readonly string[];
  isOwn: boolean;
}

const TILE_SCALE = 0.76;

@component("arena_reward_item")
export class ArenaRewardItem extends CommonTableCell {
  @ncg("otherBg") otherBg: Node;
  @ncg("selfBg") selfBg: Node;
  @ncg("number:lab") rankLabel: Label;
  @ncg({ list: "rank_num_bg[1-3]" }) medals: Node[];
  @ncg("items") items: Node;

  override updateView(_index: number, { first, last, rewards, isOwn }: RankReward) {
    this.selfBg.active = isOwn;
    this.otherBg.active = !isOwn;
    const isMedal = first === last && first <= this.medals.length;
    for (const [i, medal] of this.medals.entries()) medal.active = isMedal && i === first - 1;
    this.rankLabel.text = isMedal ? "" : formatRanks(first, last);
    showItems(this.items, parseItems(rewards), { scale: TILE_SCALE });
  }
}

export function formatRanks(first: number, last: number | undefined) {
  if (last === undefined || last >= LAST_RANK) return `${first}+`;
  return first === last ? `${first}` : `${first}-${last}`;
}
