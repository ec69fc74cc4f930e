/** What the shop knows without a screen. It has to be there when the game starts. */
import "./offer_switches";
import "./shop_data";
import "./gamedata_push_gift";
