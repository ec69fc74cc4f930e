import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import GameDataLinkageCard from "./gamedata_linkage_card";
import { LinkageCardConfirmWindow } from "./linkage_card_confirm_window";

const BOUND_TEXT = "i18n_31660008";

/** Shows the player's inviter, or asks to confirm the one who was entered. */
@component("linkage_card_bind_player_window")
export class LinkageCardBindPlayerWindow extends LinkageCardConfirmWindow {
  @ncg("windowNode.headNode.name:lab") nameLabel: Label;
  private playerId = 0;

  override onShow(card: DisplayCardInfo) {
    const { PlayerUid, Name, ImageUrl, GloopImage, UsingAvatar } = card;
    this.playerId = PlayerUid;
    const isBound = GameDataLinkageCard.getBindedpId() === PlayerUid;
    this.showContent({
      title: "i18n_11477",
      text: isBound ? "i18n_31660015" : "i18n_31660010",
      confirm: isBound ? undefined : "i18n_27",
      hasAvatar: true,
    });
    setNameText(this.nameLabel, Name);
    CommonHead.createHead({
      parent: this.headNode,
      url: GloopImage || ImageUrl,
      urlFrame: UsingAvatar,
      userInfo: { playerId: PlayerUid, scene: socialScene.LinkageCard, click: true },
    });
  }

  /** Sends the inviter to the server. If the server refuses, the general error message says so. */
  protected override async clickConfirm() {
    const code = await runExclusively("bind inviter", () =>
      GameDataLinkageCard.bindInvitePlayer(this.playerId),
    );
    if (code !== 0 || !this.isAlive) return;
    GF.showTip(BOUND_TEXT);
    this.close();
  }
}
