/** What is offered to players who buy for the first time, and right after. */
import "./first_recharge_entrance";
import "./first_recharge_window";
import "./first_multi_recharge_window";
import "./dideza_multi_gift_window";
