/* The data manager of the collection book, which starts with the game. */
import "./collection/gamedata_handbook";
