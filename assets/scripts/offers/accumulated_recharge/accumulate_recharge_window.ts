import { component } from "#engine/component";
import { core } from "#scripts/client_core/modules/core_module";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AccumulateRechargeData } from "./accumulate_recharge_data";
import { RechargeEventWindow } from "./recharge_event_window";

@component("accumulate_recharge_window")
export class AccumulateRechargeWindow extends RechargeEventWindow {
  static readonly resPath = "prefab/hall/activity/accumulate_recharge/accumulate_recharge_window";

  protected override readonly event = AccumulateRechargeData;
  protected override readonly changeEvent = GameEventType.ACCUMULATE_RECHARGE_STATS;
  protected override readonly helpName = "AccumulateRecharge";

  override onShow() {
    this.title.text = this.event.getActCfgByType()?.Name ?? "";
    super.onShow();
  }

  protected override getShownRewards() {
    const { rechargeFreeItem: gift, list: steps } = this.event.getCfgs();
    return { gift, steps };
  }

  protected override getTime() {
    return this.event.getActTimeData();
  }

  protected override formatTimeLeft(timeText: string) {
    return `${core.I18N.getCfgString("i18n_12240")}${timeText}`;
  }

  protected override formatMoneySpent(spent: number) {
    return `i18n_9995(${spent})`;
  }
}
