import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GuildPosition, MemberOption } from "#scripts/game_data/rules/guild_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { setNameText } from "#scripts/global/widgets/name_text";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { PopUp } from "#scripts/global/windows/pop_up";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { closeOnSuccess } from "./close_on_success";
import { GuildManager } from "./gamedata_guild";
import { getPositionText } from "./guild_details_item";
import { showMemberAvatar } from "./guild_display";

/** What a guild leader can do with a member. */
@component("guild_manage_window")
export class GuildManageWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_manage_window";

  @ncg("window.member.head") head: Node;
  @ncg("window.member.name:lab") nameLabel: Label;
  @ncg("window.member.job:lab") jobLabel: Label;
  @ncg("window.options.promote") promoteButton: Node;
  @ncg("window.options.demote") demoteButton: Node;
  @ncg("window.options.hand_over") handOverButton: Node;
  private playerId = 0;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.GUILD_INFO_INIT, GameEventType.GUILD_INFO_UPDATA])
      Notifier.listen(event, this.onGuildChanged, this);
  }

  /** Redraws the window, because another leader may have changed the member's position, or the player's. */
  private onGuildChanged() {
    if (this.isShow) this.onShow(this.playerId);
  }

  override onShow(playerId: number) {
    const member = GuildManager.gameGuildInfo?.Members.get(playerId);
    if (!member || !GuildManager.canManage(member)) return this.close();
    this.playerId = playerId;
    showMemberAvatar(this.head, member);
    setNameText(this.nameLabel, member.Name);
    this.jobLabel.text = getPositionText(member.Position);
    const isPresident = GuildManager.isPresident();
    const isVice = member.Position === GuildPosition.Vice;
    this.promoteButton.active = isPresident && !isVice;
    this.demoteButton.active = isPresident && isVice;
    this.handOverButton.active = isPresident;
  }

  @ccg([
    { node: "window.options.promote", customEventData: MemberOption.Promote },
    { node: "window.options.demote", customEventData: MemberOption.Demote },
    { node: "window.options.hand_over", customEventData: MemberOption.HandOver },
    { node: "window.options.expel", customEventData: MemberOption.Expel },
  ])
  onClickOption(_touch: unknown, option: MemberOption) {
    confirmThen("i18n_31710027", () => this.decide(option));
  }

  private async decide(OptType: MemberOption) {
    const fields = { PlayerUid: this.playerId, OptType, Params: "" };
    closeOnSuccess(this, await sendRequestOnce("GuildMemberMgr", fields));
  }
}
