/** Rewards for the money that a player spends within some days. */
import "./data";
import "./accumulate_recharge_item";
import "./accumulate_recharge_window";
import "./new_hand_accumulate_recharge_item";
import "./new_hand_accumulate_recharge_window";
