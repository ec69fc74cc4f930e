/** The season pass: its hall icon, its rewards and tasks, and the windows that sell it. */
import "./battlepass_buy_pop_cell";
import "./battlepass_buy_pop_reward_item";
import "./battlepass_buy_pop_window";
import "./battlepass_entrance";
import "./battlepass_reward_cell";
import "./battlepass_reward_extar_panel";
import "./battlepass_reward_item_panel";
import "./battlepass_reward_page";
import "./battlepass_role_pop_window";
import "./battlepass_task_cell";
import "./battlepass_task_page";
import "./battlepass_window";
