import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import type { GameGuildMember } from "#scripts/entity/guild_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuildPosition, ONLINE_STATE } from "#scripts/game_data/rules/guild_rules";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { GuildManager } from "./gamedata_guild";
import { showMemberAvatar } from "./guild_display";

export const getPositionText = (position: number) =>
  ({ [GuildPosition.President]: "i18n_642", [GuildPosition.Vice]: "i18n_10191" })[position] ?? "i18n_611";

/** A member of the guild. */
@component("guild_details_item")
export class GuildDetailsItem extends CommonTableCell {
  @ncg({ path: "icon:spr", type: "Node" }) icon: Node;
  @ncg("online") online: Node;
  @ncg("offline") offlineMark: Node;
  @ncg({ list: "title_bg[1-3]" }) positions: Node[];
  @ncg("g_name:lab") nameLabel: Label;
  @ncg("g_job:lab") jobLabel: Label;
  @ncg("g_fp:lab") powerLabel: Label;
  @ncg("g_time:lab") time: Label;
  @ncg("sign_up") signUp: Node;
  @ncg("manage") manageButton: Node;
  private member: GameGuildMember;

  override updateView(_index: number, member: GameGuildMember) {
    this.member = member;
    const isSelf = member.PlayerUid === GameDataPlayer.getGamePlayer().PlayerUid;
    const isOnline = isSelf || member.OnlineState === ONLINE_STATE;
    showMemberAvatar(this.icon, member);
    this.online.active = isOnline;
    this.offlineMark.active = false;
    for (const [index, back] of this.positions.entries()) back.active = index + 1 === member.Position;
    this.jobLabel.text = getPositionText(member.Position);
    setNameText(this.nameLabel, GuildManager.formatName(member.Name));
    this.powerLabel.text = Util.formatNumber(isSelf ? GameDataPlayer.getFP() : member.Fp);
    this.time.text = isOnline ? "" : formatAbsence(ServerTime.getServerTime() - member.OfflineTime);
    this.signUp.active = GuildManager.isThisWeek(member.MemGVGSignupTime);
    this.manageButton.active = GuildManager.canManage(member);
  }

  @ccg("manage")
  onClickManage() {
    openWindow("guild_manage_window", this.member.PlayerUid);
  }
}

/** Time since the member was last online, accurate to the day. */
function formatAbsence(seconds: number) {
  const hours = Math.floor(seconds / TIME_ONE_HOUR_SEC);
  if (hours < 24) return "i18n_643";
  const days = Math.floor(hours / 24);
  // The number isn't part of the text, which only takes it as a parameter to choose singular or plural.
  return days < 7 ? `${days}i18n_898(${days})` : "i18n_899";
}
