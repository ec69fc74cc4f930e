import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGParamEnum, GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import type { WarSchedule } from "./gvg_schedule";
import { getWarSetting } from "./gvg_settings";

/** Reminds the player of the war at login. */
export class WarReminder {
  constructor(private readonly schedule: WarSchedule) {}

  init() {
    Notifier.listen(GameEventType.POP_WINDOW_START, this.collectWindow, this);
  }

  /**
   * Whether to remind the player of the war: during the sign-up, and on the war's evening if the player has
   * signed up.
   */
  async tryToPopGvgTip(): Promise<boolean> {
    const { GuildManager } = GameDataPlayer.getGamePlayer();
    if (!this.schedule.isServerOpen() || GuildManager?.GuildId <= 0) return false;
    if (!getWarSetting(GVGParamEnum.PVP_GAME_POP_WINDOW)) return false;
    const isSignUp = this.schedule.isRunning(GVGTimeNodeType.Signup);
    if (!isSignUp && !this.schedule.isWarEvening()) return false;
    const guild = getFeature("GuildManager");
    if (!guild.gameGuildInfo) await guild.c2sGetMyGuildData();
    return isSignUp || guild.isSelfGvgSignUpTimeValid();
  }

  async collectWindow() {
    const isReminderDue = await this.tryToPopGvgTip();
    registerLoginPopup(
      "guildwar",
      () => isReminderDue,
      () => openWindow("gvg_pop_window"),
    );
  }
}
