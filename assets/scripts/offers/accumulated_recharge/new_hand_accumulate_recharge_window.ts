import { component } from "#engine/component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import newHandRecharge from "./new_hand_accumulate_recharge_data";
import { RechargeEventWindow } from "./recharge_event_window";

@component("new_hand_accumulate_recharge_window")
export class NewHandAccumulateRechargeWindow extends RechargeEventWindow {
  static readonly resPath =
    "prefab/hall/activity/new_hand_accumulate_recharge/new_hand_accumulate_recharge_window";

  protected override readonly event = newHandRecharge;
  protected override readonly changeEvent = GameEventType.NEW_HAND_ACCUMULATE_RECHARGE_STATS;
  protected override readonly helpName = "NewHandAccumulateRecharge";

  protected override getShownRewards() {
    const { newHandFreeItem: gift, newHandList: steps } = this.event.getCfgs();
    return { gift, steps };
  }

  protected override getTime() {
    return this.event.getActivityTimeData();
  }

  protected override formatTimeLeft(timeText: string) {
    return `i18n_12240：${timeText}`;
  }

  protected override formatMoneySpent(spent: number) {
    return `i18n_9995(${spent ? spent.toFixed(2) : 0})`;
  }
}
