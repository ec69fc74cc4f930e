/* The data manager, which starts with the game. */
import "./banner_list_data";
