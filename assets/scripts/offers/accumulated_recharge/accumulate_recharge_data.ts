import { bus } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ActivityType, GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { RechargeEvent } from "./recharge_event";

/** Recharge event that runs on the dates in the event table, for players who are no longer new. */
class AccumulateRecharge extends RechargeEvent {
  override activityType = ActivityType.ACCUMULATE_RECHARGE;
  override lock = SystemTargetType.ACCUMULATE_RECHARGE;
  override gOpenId = GlobalCfgId.ACCUMULATE_RECHARGE;
  protected override readonly recordName = "GameAccumulateRechargeMgr";
  protected override readonly changeEvent = GameEventType.ACCUMULATE_RECHARGE_STATS;
  protected override readonly windowName = "accumulate_recharge_window";
  protected override readonly actId = 15;

  override get progress() {
    return GameDataPlayer.getGamePlayer().ActivityManager.AccumulateRechargeMgr;
  }

  getCfgs() {
    this.initCfg();
    return { rechargeFreeItem: this.freeItem, list: this.steps };
  }
}

export const AccumulateRechargeData = new AccumulateRecharge();

bus.setModule("AccumulateRechargeData", AccumulateRechargeData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    AccumulateRechargeData: typeof AccumulateRechargeData;
  }
}
