/* What the player wins beside the fights: idle rewards, tasks, and a place among the others. */
import "./gamedata_idle_reward";
import "./idle_extra_reward_window";
import "./idle_reward_cell";
import "./idle_reward_window";
