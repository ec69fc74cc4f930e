/* The windows for gloops and line-ups. */
import "./personal_role_cell";
import "./personal_role_activate_window";
import "./personal_role_fashion_info_window";
import "./personal_role_fashion_pop_window";
import "./personal_role_fashion_view";
import "./personal_role_promote_result_window";
import "./personal_role_promote_window";
import "./personal_role_window";
import "./select_heroes_cell";
import "./select_heroes_window";
import "./select_heroes_window2";
import "./select_heroes_window3";
import "./role_race_tips";
