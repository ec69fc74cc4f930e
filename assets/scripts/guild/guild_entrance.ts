import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { setNameText } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";
import { GuildManager } from "./gamedata_guild";

/** Opens the player's guild, or the list of guilds to join. */
@component("guild_entrance")
export class GuildEntrance extends BaseComponent {
  @ncg("pop_cell.guild_name:lab") nameLabel: Label;
  @ncg("time") timeNode: Node;
  @ncg("time.cd_time:lab") timeLabel: Label;
  @ncg({ path: "open", type: "Button" }) openButton: Button;
  @ncg("lock") lock: Node;
  @ncg("lock.layout.lock_des:lab") lockText: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.showName, this);
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.showName, this);
    Notifier.listen(GameEventType.GUILD_PLAYER_INFO, this.showCooldown, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showLock, this);
  }

  override onEnable() {
    super.onEnable();
    this.showLock();
    this.showCooldown();
    this.showName();
    if (GuildManager.isJoinGuild() && !GuildManager.gameGuildInfo) void GuildManager.c2sGetMyGuildData();
  }

  private showLock() {
    const isLocked = !SystemLock.isUnlock(SystemTargetType.GUILD);
    this.lock.active = isLocked;
    if (isLocked) this.lockText.text = SystemLock.getDesc(SystemTargetType.GUILD);
  }

  private showName() {
    const { GuildId } = GameDataPlayer.getGamePlayer().GuildManager;
    if (GuildManager.isJoinGuild()) {
      setNameText(this.nameLabel, GuildManager.gameGuildInfo?.GuildName || `i18n_885(${GuildId})`);
    } else {
      this.nameLabel.notI18n$ = false;
      this.nameLabel.text = "i18n_149";
    }
  }

  /** Shows how long the player has to wait after leaving a guild before joining another. */
  private showCooldown() {
    this.showName();
    this.setTimer(1, this.updateCooldown);
  }

  private updateCooldown() {
    const secondsLeft = GameDataPlayer.getGamePlayer().GuildManager.NextJoinTime - ServerTime.getServerTime();
    const isOver = secondsLeft < 0;
    if (isOver) this.unschedule(this.updateCooldown);
    else this.timeLabel.text = TimeUtils.getFormatTime(secondsLeft);
    this.timeNode.setScale(isOver ? 0 : 1, isOver ? 0 : 1);
    this.openButton.interactable = isOver;
    GF.setNodeGray(this.openButton.node, !isOver, true);
  }

  @ccg("open")
  onClickOpen() {
    openWindow(GuildManager.isJoinGuild() ? "guild_main_view" : "guild_list_window");
  }
}
