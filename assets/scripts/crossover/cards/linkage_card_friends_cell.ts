import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { describeProgress } from "#scripts/commons/ranks/rank_display";
import type { InviteCardItem } from "#scripts/entity/social_records";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";

/** A friend whom the player has invited, with their progress on the main line. */
@component("linkage_card_friends_cell")
export class LinkageCardFriendsCell extends CommonTableCell {
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("server:lab") serverLabel: Label;
  @ncg("chapter:lab") chapterLabel: Label;
  @ncg("vip:lab") vipLabel: Label;

  override updateView(_index: number, friend: InviteCardItem) {
    const { Name, ServerId, GloopImage, ImageUrl, UsingAvatar, ChapterReach, RechargeReach } = friend;
    setNameText(this.nameLabel, Name);
    this.serverLabel.text = `i18n_358 ${ServerId}`;
    const { title, levels } = describeProgress(ChapterReach);
    this.chapterLabel.text = `${title} ${levels}`;
    // 0 if the friend hides the level.
    this.vipLabel.text = RechargeReach ? `VIP ${RechargeReach}` : "";
    CommonHead.createHead({
      parent: this.head,
      url: GloopImage || ImageUrl,
      urlFrame: UsingAvatar,
      scale: 0.8,
    });
  }
}
