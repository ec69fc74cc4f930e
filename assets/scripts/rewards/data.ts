/* The data managers, which start with the game. */
import "./gamedata_idle_reward";
import "./unopened_boxes";
import "./share_task_act_data";
