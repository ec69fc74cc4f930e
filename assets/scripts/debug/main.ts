/** The screens for testers. */
import "#scripts/client_core/debug/console_btn";
import "./debug_account_window";
import "./debug-view-runtime-control";
import "./debug_comp_analyse";
import "./debug_error_window";
import "./debug_fight_info_window";
import "./debug_input_window";
import "./debug_server_window";
import "./debug_time_window";
import "./debug_txt_finder";
import "./debug_window";
import "./fight_debug_scene";
