import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import { formatRanks } from "#scripts/commons/rewards/arena_reward_item";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

const MEDAL_COUNT = 3;

export interface WarPrize extends TableRow<"GVGAwardConfigData"> {
  /** Whether all lower ranks get this prize, too. */
  isLast: boolean;
}

/** Prize of one rank or a range of ranks in the guild war. */
@component("guild_gvg_reward_cell")
export class GuildGvgRewardCell extends CommonTableCell {
  @ncg("medal:spr") medal: Sprite;
  @ncg("rank:lab") rank: Label;
  @ncg("items") items: Node;

  override updateView(_index: number, { RankSart, RankEnd, Items, isLast }: WarPrize) {
    const isMedal = RankSart === RankEnd && RankSart <= MEDAL_COUNT;
    this.medal.node.active = isMedal;
    if (isMedal) GF.setTexture(this.medal, `images/icon/rank_${RankSart}`);
    this.rank.text = isMedal ? "" : formatRanks(RankSart, isLast ? undefined : RankEnd);
    showItems(this.items, Items, { scale: 0.8 });
  }
}
