import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { Const } from "#scripts/global/definitions/const2";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { BossPlayer } from "./boss_entries";
import { isOwn, showAvatar } from "./boss_looks";

/** First rank in the list. The ranks before it are on the podium. */
export const FIRST_LISTED_RANK = 4;

/** Y position of the name, which is lower if there is a title above it. */
const NAME_Y = { alone: 18, belowTitle: 4 };

/** A player in the ranking. */
@component("worldboss_rank_player_item")
export class WorldbossRankPlayerItem extends CommonTableCell {
  @ncg("head") avatar: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("title:spr") title: Sprite;
  @ncg("rank:lab") rankLabel: Label;
  @ncg("selfBg") selfBg: Node;
  @ncg("damageNode") damageNode: Node;
  @ncg("damageNode.damage:lab") damageLabel: Label;
  @ncg("fbNd.fb:lab") powerLabel: Label;

  /**
   * `index` is the rank minus 4. It is negative for the first three ranks, and -4 for a player without a
   * rank.
   */
  override updateView(index: number, entry: BossPlayer) {
    this.selfBg.active = isOwn(entry);
    showAvatar(this.avatar, entry, 0.8);
    const hasTitle = showTitle(this.title, entry.UsingTitle);
    this.nameLabel.node.y = hasTitle ? NAME_Y.belowTitle : NAME_Y.alone;
    setNameText(this.nameLabel, entry.Name, Const.NameLimitLength);
    const rank = index + FIRST_LISTED_RANK;
    const unrankedText = entry.BossDamage ? "5000+" : "--";
    this.rankLabel.text = rank === 0 ? unrankedText : rank;
    this.damageNode.active = true;
    this.damageLabel.text = Util.formatNumber(entry.BossDamage);
    this.powerLabel.text = Util.formatNumber(entry.FightProp);
  }
}
