/** What the recharge events know without a screen. */
import "./accumulate_recharge_data";
import "./new_hand_accumulate_recharge_data";
