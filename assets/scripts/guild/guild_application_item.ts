import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { GameGuildMember } from "#scripts/entity/guild_records";
import { MemberOption } from "#scripts/game_data/rules/guild_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { setNameText } from "#scripts/global/widgets/name_text";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GuildManager } from "./gamedata_guild";
import { showMemberAvatar } from "./guild_display";

/** A player who has applied to join the guild. */
@component("guild_application_item")
export class guildApplicationItem extends CommonTableCell {
  @ncg({ path: "icon:spr", type: "Node" }) icon: Node;
  @ncg("g_name:lab") nameLabel: Label;
  @ncg("g_time:lab") time: Label;
  @ncg({ path: "igonr", type: "Button" }) ignoreButton: Button;
  @ncg({ path: "agree", type: "Button" }) agreeButton: Button;
  private playerId = 0;

  override updateView(_index: number, applicant: GameGuildMember) {
    this.playerId = this.ignoreButton.actionKey = this.agreeButton.actionKey = applicant.PlayerUid;
    const elapsedSeconds = applicant.JoinOrApplyTime
      ? ServerTime.getServerTime() - applicant.JoinOrApplyTime
      : 1;
    this.time.text = TimeUtils.getFormatTime4(elapsedSeconds);
    setNameText(this.nameLabel, GuildManager.formatName(applicant.Name));
    showMemberAvatar(this.icon, applicant);
  }

  @ccg("igonr")
  onClickIgnore() {
    if (!GuildManager.isAuthority()) return GF.showTip("i18n_881");
    return this.decide(MemberOption.Reject, "i18n_882");
  }

  @ccg("agree")
  onClickAgree() {
    if (!GuildManager.isAuthority()) return GF.showTip("i18n_881");
    if (GuildManager.isRoleFull()) return GF.showTip("i18n_883");
    return this.decide(MemberOption.Approve, "i18n_884");
  }

  /** Accepts or ignores the application. The list updates itself when the guild's data changes. */
  private async decide(OptType: MemberOption, tip: string) {
    const response = await sendRequestOnce("GuildMemberMgr", {
      PlayerUid: this.playerId,
      OptType,
      Params: "",
    });
    if (response?.Code === 0) GF.showTip(tip);
  }
}
