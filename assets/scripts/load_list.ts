/*
 * What loads in which order. The first chunk holds everything that has to be there when the framework starts: its
 * services, the messages, the records, the data managers, and the scenes of the launch.
 */
import "./client_core/main";

import "./global/game_event";
import "./global/global_functions";
import "./global/jump";
import "./global/fly_anim_new";
import "./global/global_device_adapter";
import "./global/client_core_init";
import "./global/shared_widgets";
import "./global/red_dot_system";
import "./global/red_dot_comp";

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
import "./pacts/data";
import "./relics/data";
import "./research/data";
import "./talents/data";
import "./game_data/button_event_behavior";
import "./shop/data";
import "./vip/data";
import "./welfare/data";
import "./funds/gamedata_fund";
import "./battle_pass/battlepass_data";
import "./settings/data";
import "./accumulated_recharge/data";
import "./ad_free/data";
import "./blessings/blessing_data";
import "./ten_thousand_draw/data";
import "./token_event/data";
import "./week_battle_pass/data";
import "./weekly_draws/data";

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
  () => import("./hall/main"),
  () => import("./guide/main"),
  () => import("./mail/main"),
  () => import("./gear/main"),
  () => import("./artifacts/main"),
  () => import("./roster/main"),
  () => import("./personal/main"),
  () => import("./pacts/main"),
  () => import("./relics/main"),
  () => import("./research/main"),
  () => import("./talents/main"),
  () => import("./lineup_recommend/main"),
  () => import("./calendar/main"),
  () => import("./draws/main"),
  () => import("./gloop_draws/main"),
  () => import("./shop/main"),
  () => import("./recharge/main"),
  () => import("./limited_gifts/main"),
  () => import("./vip/main"),
  () => import("./welfare/main"),
  () => import("./funds/main"),
  () => import("./battle_pass/main"),
  () => import("./settings/main"),
  () => import("./rewards/main"),
  () => import("./events/main"),
  () => import("./accumulated_recharge/main"),
  () => import("./activity_shop/main"),
  () => import("./ad_free/main"),
  () => import("./blessings/main"),
  () => import("./ten_thousand_draw/main"),
  () => import("./token_event/main"),
  () => import("./week_battle_pass/main"),
  () => import("./weekly_draws/main"),
  () => import("./debug/main"),
];
