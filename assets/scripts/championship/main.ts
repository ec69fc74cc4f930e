/** Races against other players: with a line-up of runners, and along the main line of a new server. */
import "./mining_rank_first_window";
import "./progress_champion_rank_cell";
import "./progress_champion_rank_window";
import "./progress_champion_reward_window";
import "./progress_champion_role_window";
import "./progress_champion_top_player";
import "./run_championship_fight_view";
import "./run_championship_newrecord_window";
import "./run_championship_rank_begion_window";
import "./run_championship_rank_cell";
import "./run_championship_rank_role_window";
import "./run_championship_rank_top_player_item";
import "./run_championship_rank_window";
