/* Rewards outside of the fights: AFK Rewards, tasks and rankings. */
import "./daily_handbook_window";
import "./daily_task_view";
import "./gamedata_idle_reward";
import "./idle_extra_reward_window";
import "./idle_reward_cell";
import "./idle_reward_window";
import "./rank_list_window";
import "./task_daily_ad_window";
import "./task_popup_ctrl";
import "./task_share_item";
import "./task_share_window";
