/* The lists of running events, with a banner for each. */
import "./banner_list_cell";
import "./banner_list_window";
