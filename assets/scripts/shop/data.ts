/** Data managers of the shop, without UI. They have to exist when the game starts. */
import "#scripts/commons/shop/offer_switches";
import "./gamedata_push_gift";
