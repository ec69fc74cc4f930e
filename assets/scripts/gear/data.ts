/* The data managers, which start with the game. */
import "./gamedata_equip";
import "./gamedata_skill";
import "./gamedata_partner";
