/** What the championships know without a screen. It has to be there when the game starts. */
import "./run_championship_rank_data";
import "./server_challenge_data";
