/* The data manager of the ultimate adventurer season, without its screens. */
import "./ultimate_adventurer_data";
