/** The player's land and his neighbours'. */
import "./territory_main_window";
import "./territory_lineup_window";
import "./territory_bbq_occupy_window";
import "./territory_fight_result_window";
import "./territory_other_window";
import "./territory_mine_view";
import "./territory_neighbor_window";
import "./territory_liege_window";
import "./terriory_chat_chanel_window";
import "./territory_entrance";
import "./territory_battle_report_window";
