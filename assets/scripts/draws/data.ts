/* The data managers, which start with the game. */
import "./gamedata_draw";
import "./zhtw_draw";
