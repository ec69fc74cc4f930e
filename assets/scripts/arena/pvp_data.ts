import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getArenaStatus } from "#scripts/game_data/rules/arena_rules";
import { ActivityType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** The arena as an event: when it is open, and to whom. */
export class PvpData extends ActivityData {
  override lock = SystemTargetType.BattleArena;
  override activityType = ActivityType.PVP;

  override isOpen() {
    return arena.isOpenServer() && this.isUnLock() && this.isTimeOpen();
  }

  /** Whether the player can enter the arena. With `showMessage`, tells the player why not. */
  isCanOpenWindow(showMessage = false) {
    const status = getArenaStatus(
      arena.settings,
      GameDataPlayer.getGamePlayer().ArenaInfo,
      arena.getMoment(),
    );
    if (showMessage && status === "season") GF.msgBox({ title: "i18n_3", content: "i18n_1014:i18n_1015" });
    if (showMessage && status === "night") GF.showTip("i18n_1016");
    return status === "open";
  }

  showWindow() {
    if (!this.isCanOpenWindow(true)) return;
    Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hide", name: "banner_list_window" });
    openWindow("arena_pvp_main_window");
  }

  isFreeChallege() {
    const isRunning = this.isOpen() && this.isActiviting() && this.isCanOpenWindow();
    return isRunning && arena.isCanChallengeTime() && arena.isHaveFreeFIghtTimes();
  }

  isHaveNewRecord() {
    return this.isOpen() && this.isActiviting() && arena.isHaveNewRecord();
  }

  override onActOpenStateChange() {
    Notifier.trigger(GameEventType.ARENA_PVP_REDPOINT_UPDATE);
  }
}

const pvp_data = new PvpData();
export default pvp_data;

bus.setModule("pvp_data", pvp_data);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    pvp_data: PvpData;
  }
}
