/** Data of the mine that is needed without its screens. */
import "./enter_mine";
import "./gamedata_mine";
import "./mine_message";
import "./mine_utils";
import "./mining_rank_data";
import "./mine_region_rank_data";
