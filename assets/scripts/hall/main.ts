/* The hall: its scene, its main view with the small entrances, its bars and the windows that belong to it. */
import "#scripts/fight/fight_hud";
import "#scripts/commons/goods/common_item_view";
import "#scripts/global/widgets/shared_widgets";
import "./banner_list_entrance";
import "./fp_big_change_window";
import "./fp_change_window";
import "./fight_result_fail";
import "./gamedata_report_scene";
import "./hall_menu_window";
import "./hall_scene";
import "./hall_top_view";
import "./idle_reward_entrance";
import "./main_task";
import "./quest_ways";
import "./questionnaire_entrance";
import "./screen_touch_view";
import "./sidebar_entrance";
