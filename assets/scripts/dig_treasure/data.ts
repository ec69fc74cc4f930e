/** The data manager of the treasure dig, without its screens. */
import "./dig_treasure_data";
