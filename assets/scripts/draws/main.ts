/** Summons of equipment, skill books and pets. */
import "./gamedata_draw";
import "./draw_ad_window";
import "./draw_altar";
import "./draw_prob_info_window";
import "./draw_reward_item";
import "./draw_reward_window";
import "./draw_view";
import "./zhtw_draw_hint_window";
import "./zhtw_draw_button";
import "./zhtw_draw_reward_window";
import "./zhtw_draw_view";
