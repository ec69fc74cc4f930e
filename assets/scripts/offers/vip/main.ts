/** The VIP levels: their privileges, and the windows around them. */
import "./data";
import "./shop_vip_add_item";
import "./shop_vip_view";
import "./shop_vip_window";
import "./video_vip_window";
import "./vip_daily_exp_window";
import "./vip_level_up_window";
import "./vip_window";
