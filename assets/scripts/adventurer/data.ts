/* What the season of the ultimate adventurer knows without a screen. */
import "./ultimate_adventurer_data";
