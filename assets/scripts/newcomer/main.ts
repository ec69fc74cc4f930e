/** A new player's first weeks: presents for coming back, and quests for each day. */
import "./data";
import "./seven_days_login_item";
import "./seven_days_login_window";
import "./seven_sign_in_entrance";
import "./seven_sign_in_item";
import "./seven_sign_in_window";
import "./seven_welfare_item";
import "./seven_welfare_item_type2";
import "./seven_welfare_pro";
import "./seven_welfare_window";
