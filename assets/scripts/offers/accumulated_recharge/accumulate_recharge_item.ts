import { component } from "#engine/component";
import { AccumulateRechargeData } from "./accumulate_recharge_data";
import { RechargeStepCell } from "./recharge_step_cell";

@component("accumulate_recharge_item")
export class AccumulateRechargeItem extends RechargeStepCell {
  protected override readonly event = AccumulateRechargeData;
}
