/** What the week pass knows without a screen. It has to be there before the hall has its entrances. */
import "./week_battle_pass_manager";
import "./week_pass_settings";
