/* The data manager, which starts with the game. */
import "./lineup_recommend";
