import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuildSetting, GuildText, isTextKey } from "#scripts/game_data/rules/guild_rules";
import { GF } from "#scripts/global/definitions/global_functions";
import { formatGuildName } from "#scripts/global/widgets/name_text";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { resumeDraft } from "#scripts/global/windows/drafts";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { closeOnSuccess } from "./close_on_success";
import { GuildManager } from "./gamedata_guild";
import { getSetting } from "./guild_display";

export enum GuildEdit {
  Name = 1,
  Notice = 2,
}

const NO_NOTICE_TEXT = "i18n_665";

/** Changes the guild's name, or its notice. */
@component("guild_change_tip_window")
export class GuildChangeTipWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_change_tip_window";
  static readonly nodeConfig: NodeConfig = {
    editEvents: [{ node: "name_view.nameEdx:edi", key: "editingReturn", handler: "onClickName" }],
  };

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("name_view") nameView: Node;
  @ncg("name_view.nameEdx:edi") nameBox: EditBox;
  @ncg("name_view.btn.layout.cost:lab") cost: Label;
  @ncg("name_view.btn.layout.diamond") diamond: Node;
  @ncg("notice_view") noticeView: Node;
  @ncg("notice_view.noticeEdx:edi") noticeBox: EditBox;
  @ncg({ path: "notice_view.btn", type: "Button" }) noticeButton: Button;
  @ncg("notice_view.btn.time:lab") time: Label;

  override onShow(mode: GuildEdit) {
    this.nameView.active = mode === GuildEdit.Name;
    this.noticeView.active = mode === GuildEdit.Notice;
    if (mode === GuildEdit.Name) this.showName();
    else this.showNotice();
  }

  private get guild() {
    return GuildManager.gameGuildInfo;
  }

  private get currentName() {
    const { GuildId = 0, GuildName = "" } = this.guild ?? {};
    return formatGuildName(GuildName || `i18n_885(${GuildId})`);
  }

  private get currentNotice() {
    return this.guild?.Notice || I18N.getCfgString(NO_NOTICE_TEXT);
  }

  private get renameCount() {
    return GameDataPlayer.getGamePlayer().UgcManager.editGuildNameCnt;
  }

  // Name

  private showName() {
    fillBox(this.nameBox, this.currentName, getSetting(GuildSetting.MaxNameLength, 8));
    this.showCost();
  }

  private showCost() {
    const isPaid = this.renameCount > 0;
    this.diamond.active = isPaid;
    this.cost.text = isPaid ? ConfigLoad.GlobalConfigData.getString(GuildSetting.RenamePrice) : "i18n_886";
  }

  @ccg("name_view.btn")
  onClickName() {
    const name = readText(this.nameBox);
    if (!name) return;
    const price = getSetting(GuildSetting.RenamePrice, 500);
    this.confirm(this.renameCount ? `i18n_890(${price})` : "i18n_889", {
      Name: name,
      Notice: this.currentNotice,
      Fields: GuildText.Name,
    });
  }

  // Notice

  private showNotice() {
    fillBox(this.noticeBox, this.currentNotice, getSetting(GuildSetting.MaxNoticeLength, 20));
    this.updateCooldown();
    this.schedule(this.updateCooldown, 1);
  }

  private updateCooldown() {
    const minutes = getSetting(GuildSetting.NoticePauseMinutes, 60);
    const secondsLeft = minutes * 60 - (ServerTime.getServerTime() - (this.guild?.LastModifyTime ?? 0));
    const isOpen = secondsLeft < 0;
    this.time.text = isOpen ? `i18n_887(${minutes})` : TimeUtils.getFormatTime2(secondsLeft);
    this.noticeButton.interactable = isOpen;
    GF.setNodeGray(this.noticeButton.node, !isOpen, true);
    if (isOpen) this.unschedule(this.updateCooldown);
  }

  @ccg("notice_view.btn")
  onClickNotice() {
    const notice = readText(this.noticeBox);
    if (notice)
      this.confirm("i18n_889", { Name: this.currentName, Notice: notice, Fields: GuildText.Notice });
  }

  private confirm(content: string, change: { Name: string; Notice: string; Fields: GuildText }) {
    const { renameCount } = this;
    confirmThen(content, () => {
      // Show the price again if an earlier rename has succeeded while the dialog was open, because only the
      // first one is free.
      if (renameCount === this.renameCount) void this.send(change);
      else if (this.isAlive) this.showCost();
    });
  }

  private async send(change: { Name: string; Notice: string; Fields: GuildText }) {
    const { GuildIcon: IconId, JoinType, JoinCondition } = this.guild ?? {};
    const fields = { IconId, JoinType, JoinCondition, ...change };
    // One request at a time, because a second rename would cost gems that the dialog may not have mentioned.
    closeOnSuccess(
      this,
      await runExclusively(GuildChangeTipWindow, () => sendRequest("GuildSetting", fields)),
    );
  }

  @ccg("btn_close")
  onClickClose() {
    this.close();
  }
}

/** Fills an input box. Its text is shown as typed, never translated. */
function fillBox(box: EditBox, text: string, maxLength: number) {
  box.notI18n$ = true;
  box.maxLength = maxLength;
  box.text = text;
  resumeDraft(box, box.node.name, text);
}

/** Returns the text without line breaks. If it can't be used, shows a tip and returns "". */
function readText({ text }: EditBox) {
  const typed = text.replace(/[\r\n]/g, "").trim();
  if (!typed) GF.showTip("i18n_888");
  else if (isTextKey(text)) GF.showTip("i18n_1079");
  else return typed;
  return "";
}
