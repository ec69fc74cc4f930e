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
import { getPhaseStart, isMapOpen } from "./week/war_week";

const { Signup, Safe, GVGEnd } = GVGTimeNodeType;

const hasGuild = () => GameDataPlayer.getGamePlayer().GuildManager?.GuildId > 0;

/**
 * Icon in the hall that opens the guild war. Members of a guild see it from the start of the sign-up to the
 * end of the war.
 */
@component("GvgEntrance")
export class GvgEntrance extends BaseComponent {
  @ncg({ path: "time:lab", type: "Label" }) timeLabel: Label;
  /** Whether the war was on at the last check. */
  private wasWarEvening = GameDataGVG.isWarEvening();

  init() {
    const { GVG_ACT_TIME_UPDATE, GUILD_ID_UPDATE, TIME_HOURLY } = GameEventType;
    // Check every hour too: a new week brings a new war, and a sleeping device misses the start of its
    // sign-up.
    for (const event of [GVG_ACT_TIME_UPDATE, GUILD_ID_UPDATE, TIME_HOURLY])
      Notifier.listen(event, this.updateVisibility, this);
    this.updateVisibility();
  }

  override onEnable() {
    super.onEnable();
    this.setTimer(1, this.refresh);
  }

  override onDisable() {
    this.unschedule(this.refresh);
    scheduler.unschedule(this, this.updateVisibility);
    super.onDisable();
  }

  @ccg("inner:but")
  onClick() {
    const canEnterMap = isMapOpen();
    openWindow("guild_main_view", {
      onShowCallback() {
        openWindow(canEnterMap ? "guild_gvg_details_window" : "guild_gvg_signup_window");
        if (canEnterMap) getFeature("gamedata_subscribe").subGuild();
      },
    });
  }

  private updateVisibility() {
    const now = ServerTime.getServerTime();
    const isWarWeek = getPhaseStart(Signup) <= now && now <= getPhaseStart(GVGEnd);
    this.node.active = GameDataGVG.isServerOpen() && hasGuild() && isWarWeek;
    if (!this.node.active && now < getPhaseStart(Signup))
      scheduler.once(this, this.updateVisibility, getPhaseStart(Signup) - now);
  }

  private refresh() {
    const isWarEvening = GameDataGVG.isWarEvening();
    // Update the badge now, because the war begins and ends between two hourly updates.
    if (isWarEvening !== this.wasWarEvening) void getFeature("GuildManager").checkGvgRed();
    this.wasWarEvening = isWarEvening;
    const now = ServerTime.getServerTime();
    if (!hasGuild() || now > getPhaseStart(GVGEnd)) {
      this.timeLabel.text = "";
      this.node.active = false;
      return;
    }
    this.timeLabel.text = this.getTimeText(now);
  }

  private getTimeText(now: number) {
    const { startTs = 0, endTs = 0 } = GameDataGVG.convertTimeNode2ActTime(Signup) ?? {};
    const isSignedUp = getFeature("GuildManager").isSelfGvgSignUpTimeValid();
    if (startTs < now && now < endTs && !isSignedUp) return TimeUtils.getFormatTime3(endTs - now);
    const safe = getPhaseStart(Safe);
    return startTs <= now && now <= safe ? TimeUtils.getFormatTime3(safe - now) : "i18n_8000333";
  }
}
