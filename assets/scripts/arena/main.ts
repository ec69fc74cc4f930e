/** The arena: the player's league, opponents and fights. */
import "./arena_pvp_challenge_item";
import "./arena_pvp_challenge_window";
import "./arena_pvp_king_window";
import "./arena_pvp_main_item";
import "./arena_pvp_main_window";
import "./arena_pvp_record_item";
import "./arena_pvp_record_window";
import "./arena_pvp_result_window";
import "./arena_pvp_reward_window";
import "./arena_pvp_rule_window";
import "./com_exchange_window";
