/** The treasure dig: its data manager and its screens. */
import "./data";
import "./dig_treasure_box";
import "./dig_treasure_box_bg";
import "./dig_treasure_gem";
import "./dig_treasure_help";
import "./dig_treasure_help_cell";
import "./dig_treasure_level_reward_cell";
import "./dig_treasure_reward_cell";
import "./dig_treasure_reward_tips";
import "./dig_treasure_reward_window";
import "./dig_treasure_top_gem";
import "./dig_treasure_window";
