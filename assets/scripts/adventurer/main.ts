/** The season of the ultimate adventurer: its stages, tasks, ranking and shop. */
import "./data";
import "./stage_tabs";
import "./ultimate_adventurer_event_item";
import "./ultimate_adventurer_event_window";
import "./ultimate_adventurer_rank_item";
import "./ultimate_adventurer_rank_reward";
import "./ultimate_adventurer_rank_window";
import "./ultimate_adventurer_shop_item";
import "./ultimate_adventurer_shop_window";
import "./ultimate_adventurer_target_item";
import "./ultimate_adventurer_task_item";
import "./ultimate_adventurer_task_window";
import "./ultimate_adventurer_warm_up";
import "./ultimate_adventurer_window";
