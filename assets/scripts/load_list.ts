/*
 * Everything that has to exist when the framework starts, in loading order. Until the rest has loaded, the
 * player only sees what the first two imports show.
 */
import "./client_core/main";
import "./launch/native_loading";

import "./global/definitions/game_event";
import "./global/definitions/global_functions";
import "./global/definitions/jump";
import "./global/widgets/fly_anim_new";
import "./global/definitions/global_device_adapter";
import "./global/definitions/client_core_init";
import "./global/widgets/shared_widgets";

import "./protocol/message";
import "./protocol/message_manager";
import "./entity/game_entity";
import "./game_data/config_load";
import "./game_data/gamedata_player";
import "./game_data/gamedata_error";
import "./game_data/gamedata_exchange";
import "./game_data/gamedata_byte_recorder";
import "./game_data/gamedata_main";
import "./game_data/gamedata_task";
import "./game_data/gamedata_guide";
import "./game_data/gamedata_server";
import "./game_data/systemLock";
import "./game_data/activities/activity_data_manager";
import "./game_data/gamedata_social";
import "./game_data/button_event_behavior";

// Data managers of the features. They start in the order of `bootOrder` in gamedata_manager.ts, not in this
// one.
import "./commons/data";
import "./gear/data";
import "./mounts/data";
import "./wings/data";
import "./artifacts/data";
import "./personal/data";
import "./pacts/data";
import "./relics/data";
import "./mine/data";
import "./research/data";
import "./guide/data";
import "./mail/data";
import "./chat/data";
import "./journey/data";
import "./rewards/data";
import "./settings/data";
import "./shop/data";
import "./draws/data";
import "./gloop_draws/data";
import "./temple/data";
import "./ten_thousand_draw/data";
import "./newcomer/data";
import "./adventurer/data";
import "./weekly_draws/data";
import "./offers/data";
import "./arena/data";
import "./championship/data";
import "./world_boss/data";
import "./territory/data";
import "#scripts/territory/farm/data";
import "./crossover/data";
import "./cuju/data";
import "./dig_treasure/data";
import "./celebration/data";
import "./guild/data";
import "./guild_war/data";
import "./calendar/data";
import "./lineup_recommend/data";
import "./events/data";

import "./launch/app_delegate";
import "./launch/login_manager";
import "./launch/load_manager";
import "./launch/stop_server_window";
import "./launch/login_waiting_window";
import "./launch/children_privacy_window";
import "./launch/children_privacy_second";
import "./launch/privacy_label";
import "./launch/privacy_window";
import "./launch/login_scene";

/** The hall's screens load first. On a slow connection, all other screens load after the hall has opened. */
export const loadHallScreens = () => import("./hall_screens");
export const loadScreens = () => import("./screens");
