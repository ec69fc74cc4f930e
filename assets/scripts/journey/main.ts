/** The journey to the Heavenly Palace: its floors, the fights on them, and how they end. */
import "./tiangong_reward_cell";
import "./tiangong_main_window";
import "./tiangong_fight_result_win";
import "./tiangong_fight_result_lose";
import "./fight_west_journey_view";
