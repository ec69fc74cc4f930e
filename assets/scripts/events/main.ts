/* The live events of the game, on banners. */
import "./act_client_config";
import "./banner_list_cell";
import "./banner_list_data";
import "./banner_list_window";
