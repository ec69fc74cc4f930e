/** The three blessings, and the permanent ones. */
import "./blessing_data";
import "./auto_blessing_entrance";
import "./auto_blessing_window";
import "./blessing_ad_window";
import "./blessing_buff_entrance";
import "./blessing_item";
import "./blessing_window";
