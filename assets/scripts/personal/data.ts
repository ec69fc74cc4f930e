/* The data managers, which start with the game. */
import "./collection/gamedata_handbook";
