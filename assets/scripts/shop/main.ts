/** The shop, and what it offers elsewhere. */
import "./data";
import "./empty_shop";
import "./pack_cells";
import "./push_gift_window";
import "./shop_day_items";
import "./shop_day_view";
import "./shop_diamond_item";
import "./shop_gift_item";
import "./shop_gift_view";
import "./shop_special_item";
import "./shop_special_view";
import "./shop_titles";
import "./shop_token_coin_item";
import "./shop_token_coin_view";
import "./shop_view";
import "./token_coin_pay_window";
