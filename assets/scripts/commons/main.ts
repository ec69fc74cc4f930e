/** Widgets that several features show on their screens. */
import "./draws/role_receive_window";
import "./windows/guild_help_item";
import "./windows/welfares_help_window";
import "./fights/arena_pvp_fight_details_window";
import "./rewards/arena_reward_item";
import "./rewards/daily_task_item";
import "./rewards/task_popup_cell";
import "./rewards/task_popup_cell_1";
import "./heroes/personal_role_star";
import "./stars/mount_item";
import "./heroes/mount_spine";
import "./events/act_client_config";
import "./fights/fight_stands";
import "./heroes/personal_role_wing";
import "./heroes/role_wing_mount_comp";
