/** Data managers of the recharge events, without UI. */
import "./accumulate_recharge_data";
import "./new_hand_accumulate_recharge_data";
