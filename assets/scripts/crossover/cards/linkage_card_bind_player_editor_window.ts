import { component } from "#engine/component";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import GameDataLinkageCard from "./gamedata_linkage_card";
import { LinkageCardConfirmWindow } from "./linkage_card_confirm_window";

const INVALID_CODE_TEXT = "i18n_11460";

/** Asks for the ID of the player's inviter, and then shows who that is. */
@component("linkage_card_bind_player_editor_window")
export class LinkageCardBindPlayerEditorWindow extends LinkageCardConfirmWindow {
  override onShow() {
    this.showContent({
      title: "i18n_11477",
      text: "i18n_31660009",
      confirm: "i18n_27",
      hint: "i18n_11478",
    });
    this.editBox.text = "";
  }

  protected override async clickConfirm() {
    const code = this.editBox.text.trim();
    const playerId = /^\d+$/.test(code) ? Number(code) : 0;
    const isOwn = code === GameDataLinkageCard.getMyInviteCode();
    if (isOwn || playerId === 0 || !Number.isSafeInteger(playerId)) return GF.showTip(INVALID_CODE_TEXT);
    const query = { playerId, scene: socialScene.LinkageCard };
    // Ignore errors. If the player doesn't exist, the general error message says so.
    const card = await runExclusively("inviter", () =>
      GameDataSocial.getUserInfoById(query).catch(() => undefined),
    );
    if (!card || !this.isAlive) return;
    this.close();
    openWindow("linkage_card_bind_player_window", card);
  }
}
