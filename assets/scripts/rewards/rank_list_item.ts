import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { ProgressEntry } from "#scripts/commons/ranks/gamedata_rank_list";
import { getShownTitle, showTitle } from "#scripts/commons/ranks/player_title";
import { describeProgress, isOwnEntry, setText, showEntryAvatar } from "#scripts/commons/ranks/rank_display";
import { Const } from "#scripts/global/definitions/const2";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";

/** First rank in the list. Better ones are on the podium. */
export const FIRST_LISTED_RANK = 4;
export const UNRANKED_TEXT = "1000+";

/** Y position of the name, which moves down if there is a title above it. */
const NAME_Y = { alone: 0, belowTitle: -25 };

/** A player in the ranking. */
@component("rank_list_item")
export class RankListItem extends CommonTableCell {
  @ncg("head") head: Node;
  @ncg({ path: "name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "title", type: "Sprite" }) title: Sprite;
  @ncg({ path: "rank", type: "Label" }) rank: Label;
  @ncg({ path: "layout.colorProgress", type: "Label" }) colorProgress: Label;
  @ncg({ path: "layout.progress", type: "Label" }) progress: Label;
  @ncg("selfBg") selfBg: Node;

  /**
   * `rank` only matters in the separate row for the player, where 0 means that they aren't ranked. In rows of
   * the list, it is the list component.
   */
  override updateView(index: number, entry: ProgressEntry, rank: unknown) {
    this.selfBg.active = isOwnEntry(entry);
    showEntryAvatar(this.head, entry, 0.8);
    const hasTitle = showTitle(this.title, getShownTitle({ playerId: entry.Uid, title: entry.UsingTitle }));
    setNameText(this.nameLabel, entry.Name, Const.NameLimitLength);
    this.nameLabel.node.y = hasTitle ? NAME_Y.belowTitle : NAME_Y.alone;
    this.rank.text = rank === 0 ? UNRANKED_TEXT : index + FIRST_LISTED_RANK;
    const { title, color, levels } = describeProgress(entry.Progress);
    setText(this.colorProgress, color ? title : "", color);
    this.progress.text = color ? levels : `${title} ${levels}`;
  }
}
