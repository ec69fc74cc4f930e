/* The live events of the game, on banners. */
import "./banner_list_cell";
import "./banner_list_window";
