/* Loads the components around the fight, which are accessed by name. */
import "./fight";
import "./fight_assets_manager";
import "./fight_boss_view";
import "./fight_dmg_handler_bar_comp";
import "./fight_dungeon_title_control";
import "./fight_guild_boss_title_control";
import "./fight_main_line_title_control";
import "./fight_debug_list";
import "./fight_main_layer";
import "./fight_pvp_view";
import "./fight_realtime_player";
import "./fight_report_player";
import "./fight_skill_view";
import "./fight_title_view";
import "./fight_tournament_title_control";
import "./pvp_bar";
