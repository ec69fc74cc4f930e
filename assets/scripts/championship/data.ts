/** The data managers of the championships, without the screens. They have to load when the game starts. */
import "./run_championship_rank_data";
import "./server_challenge_data";
