/** The token-coin event: chests for the coins that a player receives while it runs. */
import "./data";
import "./token_cell";
import "./token_reward_tips";
import "./token_window";
