/** The Sky City, an event in which players open doors. */
import "./data";
import "./cuju_box";
import "./cuju_help_window";
import "./cuju_main_window";
import "./cuju_reward_item";
import "./cuju_reward_select_cell";
import "./cuju_reward_select_item";
import "./cuju_reward_select_window";
