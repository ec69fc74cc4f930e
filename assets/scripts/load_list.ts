/*
 * What loads in which order. The first chunk holds everything that has to be there when the framework starts: its
 * services, the messages, the records, the data managers, and the scenes of the launch.
 */
import "./client_core/main";

import "./global/facts/game_event";
import "./global/facts/global_functions";
import "./global/facts/jump";
import "./global/widgets/fly_anim_new";
import "./global/facts/global_device_adapter";
import "./global/facts/client_core_init";
import "./global/widgets/shared_widgets";
import "./global/badges/red_dot_system";
import "./global/badges/red_dot_comp";

import "./protocol/message";
import "./protocol/message_manager";
import "./entity/game_entity";
import "./game_data/config_load";
import "./game_data/gamedata_manager";
import "./game_data/gamedata_player";
import "./game_data/gamedata_error";
import "./game_data/gamedata_exchange";
import "./game_data/gamedata_byte_recorder";
import "./game_data/gamedata_main";
import "./game_data/gamedata_task";
import "./game_data/gamedata_guide";
import "./game_data/gamedata_server";
import "./game_data/systemLock";
import "./game_data/gamedata_pop_winds";
import "./game_data/activities/activity_data_manager";
import "./game_data/activities/gamedata_activity";
import "./game_data/gamedata_rank_list";
import "./game_data/gamedata_social";
import "./game_data/button_event_behavior";

// The features' own. In which order they start, the data managers' manager says.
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

import "./launch/app_delegate";
import "./launch/login_manager";
import "./launch/load_manager";
import "./launch/stop_server_window";
import "./launch/login_waiting_window";
import "./launch/children_privacy_window";
import "./launch/children_privacy_second";
import "./launch/privacy_label";
import "./launch/privacy_window";
import "./launch/native_loading";
import "./launch/login_scene";

/** The screens of the features, a line and a chunk each: `() => import("./hall/main")`. */
export const features: (() => Promise<unknown>)[] = [
  () => import("./launch/main"),
  () => import("./commons/main"),
  () => import("./hall/main"),
  () => import("./guide/main"),
  () => import("./mail/main"),
  () => import("./chat/main"),
  () => import("./social/main"),
  () => import("./dungeon/main"),
  () => import("./journey/main"),
  () => import("./gear/main"),
  () => import("./artifacts/main"),
  () => import("./roster/main"),
  () => import("./personal/main"),
  () => import("./mounts/main"),
  () => import("./wings/main"),
  () => import("./pacts/main"),
  () => import("./relics/main"),
  () => import("./mine/main"),
  () => import("./research/main"),
  () => import("./talents/main"),
  () => import("./lineup_recommend/main"),
  () => import("./calendar/main"),
  () => import("./draws/main"),
  () => import("./gloop_draws/main"),
  () => import("./temple/main"),
  () => import("./shop/main"),
  () => import("./offers/recharge/main"),
  () => import("./offers/limited_gifts/main"),
  () => import("./offers/vip/main"),
  () => import("./offers/welfare/main"),
  () => import("./offers/funds/main"),
  () => import("./offers/battle_pass/main"),
  () => import("./settings/main"),
  () => import("./rewards/main"),
  () => import("./events/main"),
  () => import("./offers/accumulated_recharge/main"),
  () => import("./offers/activity_shop/main"),
  () => import("./offers/ad_free/main"),
  () => import("./offers/blessings/main"),
  () => import("./ten_thousand_draw/main"),
  () => import("./newcomer/main"),
  () => import("./adventurer/main"),
  () => import("./offers/token_event/main"),
  () => import("./offers/week_battle_pass/main"),
  () => import("./weekly_draws/main"),
  () => import("./arena/main"),
  () => import("./championship/main"),
  () => import("./world_boss/main"),
  () => import("./guild_war/main"),
  () => import("./guild/main"),
  () => import("./crossover/main"),
  () => import("./cuju/main"),
  () => import("./dig_treasure/main"),
  () => import("./celebration/main"),
  () => import("./territory/main"),
  () => import("#scripts/territory/farm/main"),
  () => import("./debug/main"),
];
