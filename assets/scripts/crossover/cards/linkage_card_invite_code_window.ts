import { component } from "#engine/component";
import GameDataLinkageCard from "./gamedata_linkage_card";
import { LinkageCardConfirmWindow } from "./linkage_card_confirm_window";

/** The player's own code, which invited friends can enter. */
@component("linkage_card_invite_code_window")
export class LinkageCardInviteCodeWindow extends LinkageCardConfirmWindow {
  override onShow() {
    const code = GameDataLinkageCard.getMyInviteCode();
    this.showContent({ title: "i18n_11478", text: "i18n_31660011", confirm: "i18n_27", code });
  }

  protected override clickConfirm() {
    this.close();
  }
}
