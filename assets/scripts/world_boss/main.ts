/** The world boss, which all players fight together. */
import "./fight_worldboss_view";
import "./worldboss_detail_window";
import "./worldboss_rank_guild_item";
import "./worldboss_rank_player_item";
import "./worldboss_rank_top_item";
import "./worldboss_rank_window";
import "./worldboss_result_window";
import "./worldboss_reward_window";
