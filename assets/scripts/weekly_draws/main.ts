/** The two kinds of weeks in which summons give additional rewards. */
import "./data";
import "./diamond_draw_week_main_window";
import "./diamond_draw_week_store_item";
import "./diamond_draw_week_store_view";
import "./diamond_draw_week_task_cell";
import "./diamond_draw_week_task_popup_cell";
import "./diamond_draw_week_task_view";
import "./draw_hero_week_main_window";
import "./draw_hero_week_store_item";
import "./draw_hero_week_store_view";
import "./draw_hero_week_task_cell";
import "./draw_hero_week_task_popup_cell";
import "./draw_hero_week_task_view";
