/* The data managers, which start with the game. */
import "./gamedata_linkage86";
import "./cards/gamedata_linkage_card";
