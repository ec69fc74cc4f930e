import { component } from "#engine/component";
import newHandRecharge from "./new_hand_accumulate_recharge_data";
import { RechargeStepCell } from "./recharge_step_cell";

@component("new_hand_accumulate_recharge_item")
export class NewHandAccumulateRechargeItem extends RechargeStepCell {
  protected override readonly event = newHandRecharge;
}
