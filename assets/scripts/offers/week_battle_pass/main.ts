/** The week pass: rewards for the quests of a week. */
import "./data";
import "./daily_task_entrance";
import "./week_battle_pass_item";
import "./week_battle_pass_view";
