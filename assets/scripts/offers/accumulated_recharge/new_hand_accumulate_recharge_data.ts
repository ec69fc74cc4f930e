import { bus } from "#scripts/client_core/modules/business";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityType, ActTimeType, GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { RechargeEvent } from "./recharge_event";

@regSysConfig("NewHandAccumulateRechargeData")
class Settings {
  newHandAccumulateRechargeOpen = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends Settings {}
}

/** `GlobalConfigData` row with the ID of the first server that has this event. */
const FIRST_SERVER_ROW = 24;

/** Recharge event for a player's first seven days. */
class NewHandRecharge extends RechargeEvent {
  override activityType = ActivityType.NEW_HAND_ACCUMULATE_RECHARGE;
  override lock = SystemTargetType.NEW_HAND_ACCUMULATE_RECHARGE;
  override gOpenId = GlobalCfgId.NEW_HAND_ACCUMULATE_RECHARGE;
  protected override readonly recordName = "GameNewPlayerAccumulateRechargeMgr";
  protected override readonly changeEvent = GameEventType.NEW_HAND_ACCUMULATE_RECHARGE_STATS;
  protected override readonly windowName = "new_hand_accumulate_recharge_window";
  protected override readonly actId = 14;

  override get progress() {
    return GameDataPlayer.getGamePlayer().ActivityManager.NewPlayerAccumulateRechargeMgr;
  }

  override isOpen() {
    const isNewServer =
      GameDataPlayer.getGamePlayer().ServerId >= ConfigLoad.GlobalConfigData.getInt(FIRST_SERVER_ROW);
    return Boolean(Number(SystemInfo.newHandAccumulateRechargeOpen)) && isNewServer && super.isOpen();
  }

  getCfgs() {
    this.initCfg();
    return { newHandFreeItem: this.freeItem, newHandList: this.steps };
  }

  /**
   * Event time with a start and an end, so that the countdown shows hours, minutes and seconds. With the
   * table's type of time, it would only show the largest unit, such as days.
   */
  getActivityTimeData() {
    const { startTs = 0, duration = 0 } = this.getActTimeData() ?? {};
    const times = { timeType: ActTimeType.BEGIN_END, startTs, duration, endTs: startTs + duration };
    return ActTimeData.createWithTime(this.activityType, times);
  }
}

const data = new NewHandRecharge();
export default data;

bus.setModule("new_hand_accumulate_recharge_data", data);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    new_hand_accumulate_recharge_data: typeof data;
  }
}
