import { component } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataGVG } from "./gamedata_gvg";
import { isMapOpen, startOf } from "./week/war_week";

const { Signup, Safe, GVGEnd } = GVGTimeNodeType;

const hasGuild = () => GameDataPlayer.getGamePlayer().GuildManager?.GuildId > 0;

/** Icon in the hall that opens the guild war. Visible from the start of the sign-up to the end of the war. */
@component("GvgEntrance")
export class GvgEntrance extends BaseComponent {
  @ncg({ path: "time:lab", type: "Label" }) timeLabel: Label;
  /** Whether the war was on at the last check. */
  private wasEvening = GameDataGVG.isWarEvening();

  init() {
    const { GVG_ACT_TIME_UPDATE, GUILD_ID_UPDATE, TIME_HOURLY } = GameEventType;
    // Check every hour too: a new week brings a new war, and a sleeping device misses the start of its
    // sign-up.
    for (const event of [GVG_ACT_TIME_UPDATE, GUILD_ID_UPDATE, TIME_HOURLY])
      Notifier.listen(event, this.check, this);
    this.check();
  }

  override onEnable() {
    super.onEnable();
    this.setTimer(1, this.refresh);
  }

  override onDisable() {
    this.unschedule(this.refresh);
    scheduler.unschedule(this, this.check);
    super.onDisable();
  }

  @ccg("inner:but")
  onClick() {
    const isEvening = isMapOpen();
    openWindow("guild_main_view", {
      onShowCallback() {
        openWindow(isEvening ? "guild_gvg_details_window" : "guild_gvg_signup_window");
        if (isEvening) getFeature("gamedata_subscribe").subGuild();
      },
    });
  }

  private check() {
    const now = ServerTime.getServerTime();
    const isTime = startOf(Signup) <= now && now <= startOf(GVGEnd);
    this.node.active = GameDataGVG.isServerOpen() && hasGuild() && isTime;
    if (!this.node.active && now < startOf(Signup)) scheduler.once(this, this.check, startOf(Signup) - now);
  }

  private refresh() {
    const isEvening = GameDataGVG.isWarEvening();
    // Update the badge now, because the war begins and ends between two hourly updates.
    if (isEvening !== this.wasEvening) void getFeature("GuildManager").checkGvgRed();
    this.wasEvening = isEvening;
    const now = ServerTime.getServerTime();
    if (!hasGuild() || now > startOf(GVGEnd)) {
      this.timeLabel.text = "";
      this.node.active = false;
      return;
    }
    this.timeLabel.text = this.textAt(now);
  }

  private textAt(now: number) {
    const { startTs = 0, endTs = 0 } = GameDataGVG.convertTimeNode2ActTime(Signup) ?? {};
    const isSignedUp = getFeature("GuildManager").isSelfGvgSignUpTimeValid();
    if (startTs < now && now < endTs && !isSignedUp) return TimeUtils.getFormatTime3(endTs - now);
    const safe = startOf(Safe);
    return startTs <= now && now <= safe ? TimeUtils.getFormatTime3(safe - now) : "i18n_8000333";
  }
}
