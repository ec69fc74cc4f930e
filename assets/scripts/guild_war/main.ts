/** The guild war. */
import "./gvg_debug";
import "./gvg_entrance";
import "./gvg_pop_window";
import "./gvg_rank_cells";
import "./gvg_rank_window";
import "./gvg_pvp_report_window";
import "./gvg_pvp_fight_details_window";
import "./gvg_window";
import "./gvg_city_details_window";
import "./gvg_city_march_window";
import "./gvg_city_cells";
import "./gvg_setlineup_window";
import "./gvg_settlement_window";
import "./gvg_help_window";
