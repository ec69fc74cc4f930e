/** Offers for first-time buyers, and the packs that follow. */
import "./first_recharge_entrance";
import "./first_recharge_window";
import "./first_multi_recharge_window";
import "./dideza_multi_gift_window";
