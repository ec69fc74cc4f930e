/*
 * Screens that the hall shows, and windows that may open before it. They load first, because the hall waits
 * for them.
 */
import "./hall/main";
import "./guide/main";
import "./chat/chat_entrance_view";
import "./commons/heroes/personal_role_star";
import "./settings/byte_recorder_btn_comp";
// Testers choose their server here before they sign in.
import "./debug/debug_server_window";

// Buttons that open the features
import "./crossover/linkage86_entrance";
import "./guild/guild_main_entrance";
import "./guild_war/gvg_entrance";
import "./newcomer/seven_sign_in_entrance";
import "./offers/ad_free/fly_box_item";
import "./offers/ad_free/free_ad_entrance";
import "./offers/battle_pass/battlepass_entrance";
import "./offers/blessings/auto_blessing_entrance";
import "./offers/blessings/blessing_buff_entrance";
import "./offers/limited_gifts/time_limit_entrance";
import "./offers/recharge/first_recharge_entrance";
import "./offers/week_battle_pass/daily_task_entrance";
import "./offers/welfare/welfares_entrance";
import "./ten_thousand_draw/ten_thousand_draw_entrance";
