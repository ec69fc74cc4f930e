import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { GameGuild } from "#scripts/entity/guild_records";
import { claim } from "#scripts/game_data/claim";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { canReplacePresident, GuildSetting } from "#scripts/game_data/rules/guild_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { GuildManager } from "./gamedata_guild";
import { getSetting } from "./guild_display";
import { GuildInfoWindow } from "./guild_info_window";

/** The guild's members, and what the player can do in the guild. */
@component("guild_details_window")
export class GuildDetailsWindow extends GuildInfoWindow {
  static readonly resPath = "prefab/hall/guild/guild_details_window";

  @ncg("window.doors.settings") settings: Node;
  @ncg("window.doors.sign.inner:but.name:lab") signText: Label;
  @ncg("window.doors.sign.inner:but.redpoint") signBadge: Node;
  @ncg("window.doors.applications.inner:but.redpoint") applicationsBadge: Node;
  @ncg("window.ends.leave") leaveButton: Node;
  @ncg("window.ends.impeach") impeachButton: Node;
  @ncg("window.ends.disband") disbandButton: Node;

  override onLoad() {
    super.onLoad();
    showBadges({
      [RedDotKey.GuildSign]: this.signBadge,
      [RedDotKey.GuildApplication]: this.applicationsBadge,
    });
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.showOwnGuild, this);
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.showOwnGuild, this);
    Notifier.listen(GameEventType.GUILD_PLAYER_INFO, this.onPlayerChanged, this);
  }

  override onShow(guild?: GameGuild) {
    const shown = guild ?? GuildManager.gameGuildInfo;
    if (shown) this.showGuild(shown);
    else void GuildManager.c2sGetMyGuildData();
  }

  private showOwnGuild() {
    if (GuildManager.gameGuildInfo) this.showGuild(GuildManager.gameGuildInfo);
  }

  protected override showGuild(guild: GameGuild) {
    super.showGuild(guild);
    this.showRights();
  }

  private showRights() {
    const { Members, PresidentRoleId = 0 } = GuildManager.gameGuildInfo ?? {};
    const [president, ownMember] = [PresidentRoleId, getPlayerRecord().PlayerUid].map((id) =>
      Members?.get(id),
    );
    const isPresident = GuildManager.isPresident();
    const { OnlineState, OfflineTime = 0 } = president ?? {};
    const hours = getSetting(GuildSetting.PresidentAbsenceHours, 168);
    const isAway =
      OnlineState === 1 &&
      canReplacePresident(ServerTime.getServerTime(), OfflineTime, ownMember?.JoinOrApplyTime ?? 0, hours);
    this.settings.active = GuildManager.isAuthority();
    this.disbandButton.active = isPresident;
    this.leaveButton.active = !isPresident;
    this.impeachButton.active = !isPresident && isAway;
    this.signText.text = GuildManager.isSignRed() ? "i18n_31710008" : "i18n_31710009";
  }

  /** Called when the player has left the guild, but also after the daily sign-in. */
  private onPlayerChanged() {
    if (GuildManager.isJoinGuild()) this.showRights();
    else this.close();
  }

  @ccg("window.doors.sign.inner:but")
  onClickSign() {
    if (!GuildManager.isSignRed()) return GF.showTip("i18n_31710009");
    void claim("GuildSign");
  }

  @ccg("window.doors.applications.inner:but")
  onClickApplications() {
    openWindow("guild_application_window");
  }

  @ccg("window.doors.log.inner:but")
  onClickLog() {
    openWindow("guild_log_window");
  }

  @ccg("window.doors.settings.inner:but")
  onClickSettings() {
    openWindow("guild_setting_window");
  }

  @ccg("window.ends.leave")
  onClickLeave() {
    const hours = getSetting(GuildSetting.LeavingWaitSeconds, TIME_ONE_HOUR_SEC) / TIME_ONE_HOUR_SEC;
    confirmThen(`i18n_31710015(${hours})`, () => leaveGuild("GuildLeave"));
  }

  @ccg("window.ends.disband")
  onClickDisband() {
    confirmThen("i18n_31710016", () => leaveGuild("GuildDisband"));
  }

  @ccg("window.ends.impeach")
  onClickImpeach() {
    confirmThen("i18n_31710022", () => sendRequestOnce("ImpeachPresident"));
  }
}

/** Leaves or disbands the guild. Sets `tipMsg` first, because the record may change before the response. */
async function leaveGuild(message: "GuildLeave" | "GuildDisband") {
  GuildManager.tipMsg = "i18n_31710029";
  const response = await sendRequestOnce(message);
  if (response && response.Code !== 0) GuildManager.tipMsg = "";
}
