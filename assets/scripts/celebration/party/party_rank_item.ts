import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { Const } from "#scripts/global/definitions/const2";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { showGuestAvatar } from "./guest_avatar";
import type { PartyGuest } from "./party_data";

/** First rank in the list. The guests with better ranks are shown above it, on cards of their own. */
const FIRST_LISTED_RANK = 4;

/** A guest in the ranking. */
@component("party_rank_item")
export class PartyRankItem extends CommonTableCell {
  @ncg("selfBg") selfBg: Node;
  @ncg("rank:lab") rankLabel: Label;
  @ncg("head") head: Node;
  @ncg("title:spr") title: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") scoreLabel: Label;

  override updateView(index: number, guest: PartyGuest) {
    this.selfBg.active = guest.PlayerId === UserInfo.playerId;
    this.rankLabel.text = index + FIRST_LISTED_RANK;
    showGuestAvatar(this.head, guest, 0.8);
    showTitle(this.title, guest.UsingTitle);
    setNameText(this.nameLabel, guest.Name, Const.NameLimitLength);
    this.scoreLabel.text = guest.Score;
  }
}
