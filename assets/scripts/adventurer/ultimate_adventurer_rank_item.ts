import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { AdventurerRankInfo } from "#scripts/entity/adventurer_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";
import { getRowImage, showRank } from "./rank_icon";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

const AVATAR_SCALE = 0.62;
const MAX_NAME_LENGTH = 14;

export type AvatarInfo = Pick<
  AdventurerRankInfo,
  "Uid" | "ServerId" | "Name" | "ImageUrl" | "GloopImage" | "UsingAvatar"
>;

/** Shows a player's name and avatar. A tap on the avatar opens the player's card. */
export function showAvatar(holder: Node, name: Label, player: AvatarInfo, scale = AVATAR_SCALE) {
  const { Uid, ServerId, Name, GloopImage, ImageUrl, UsingAvatar } = player;
  CommonHead.createHead({
    parent: holder,
    url: GloopImage || ImageUrl,
    urlFrame: UsingAvatar,
    scale,
    userInfo: { playerId: Uid, serverId: ServerId, name: Name, scene: 0, click: true },
  });
  setNameText(name, Name, MAX_NAME_LENGTH);
}

/** A player in the ranking. */
@component("ultimate_adventurer_rank_item")
export class UltimateAdventurerRankItem extends CommonTableCell {
  @ncg("bg:spr") background: Sprite;
  @ncg("medal:spr") medal: Sprite;
  @ncg("rank:lab") rankLabel: Label;
  @ncg("head") head: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("score:lab") scoreLabel: Label;

  override updateView(index: number, entry: AdventurerRankInfo) {
    showRank(this.rankLabel, this.medal, index + 1);
    showAvatar(this.head, this.nameLabel, entry);
    this.scoreLabel.text = `${entry.Score || 0}`;
    this.background.frame = getRowImage(entry.Uid === UserInfo.playerId);
  }

  updateMy() {
    const { StringPropMgr, DecorateManager, ServerId } = GameDataPlayer.getGamePlayer();
    const ownEntry = UltimateAdventurerData.getRankList().find(({ Uid }) => Uid === UserInfo.playerId);
    showRank(this.rankLabel, this.medal, UltimateAdventurerData.myRank);
    showAvatar(this.head, this.nameLabel, {
      Uid: UserInfo.playerId ?? 0,
      ServerId,
      Name: UserInfo.userName,
      ImageUrl: StringPropMgr.image_url,
      GloopImage: StringPropMgr.gloop_image,
      UsingAvatar: DecorateManager.UsingAvatar,
    });
    this.scoreLabel.text = `${ownEntry?.Score || UltimateAdventurerData.myScore}`;
    this.background.frame = getRowImage(true);
  }
}
