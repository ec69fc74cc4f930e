/** Data manager of the week pass, without UI. It has to exist before the hall creates its icons. */
import "./week_battle_pass_manager";
import "./week_pass_settings";
