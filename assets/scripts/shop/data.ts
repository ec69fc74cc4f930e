/** What the shop knows without a screen. It has to be there when the game starts. */
import "#scripts/commons/shop/offer_switches";
import "./gamedata_push_gift";
