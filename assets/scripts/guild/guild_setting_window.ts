import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showGuildIcon } from "#scripts/commons/ranks/guild_icon";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { setNameText } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { GuildManager } from "./gamedata_guild";
import { GuildEdit } from "./guild_change_tip_window";
import { getConditionText, getJoinTypeText } from "./guild_display";

/** The current values of all settings that the guild's leaders can change. */
@component("guild_setting_window")
export class GuildSettingWindow extends PopUp {
  static readonly resPath = "prefab/hall/guild/guild_setting_window";

  @ncg("window.name.value:lab") nameLabel: Label;
  @ncg("window.notice.value:lab") noticeLabel: Label;
  @ncg("window.icon.picture:spr") icon: Sprite;
  @ncg("window.joining.value:lab") joiningLabel: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.showSettings, this);
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.showSettings, this);
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.close, this);
  }

  override onShow() {
    this.showSettings();
  }

  private showSettings() {
    const guild = GuildManager.gameGuildInfo;
    if (!guild) return;
    // Close the window if the president has demoted the player.
    if (!GuildManager.isAuthority()) return this.close();
    setNameText(this.nameLabel, guild.GuildName);
    this.noticeLabel.notI18n$ = Boolean(guild.Notice);
    this.noticeLabel.text = guild.Notice || "i18n_665";
    showGuildIcon(this.icon, guild.GuildIcon);
    this.joiningLabel.text = `${getJoinTypeText(guild.JoinType)} · ${getConditionText(guild.JoinCondition)}`;
  }

  @ccg("window.name.edit")
  onClickName() {
    openWindow("guild_change_tip_window", GuildEdit.Name);
  }

  @ccg("window.notice.edit")
  onClickNotice() {
    openWindow("guild_change_tip_window", GuildEdit.Notice);
  }

  @ccg("window.icon.edit")
  onClickIcon() {
    openWindow("guild_icon_window");
  }

  @ccg("window.joining.edit")
  onClickJoining() {
    openWindow("guild_condition_window");
  }
}
