/** What the treasure dig knows without a screen. */
import "./dig_treasure_data";
