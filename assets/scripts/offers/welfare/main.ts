/** The welfare page: daily specials, gifts for paying players, and the privilege cards. */
import "./data";
import "./ad_privilege_card_jump_view";
import "./cumulative_recharge_view";
import "./daily_discount_cell";
import "./daily_discount_fixed_Item";
import "./daily_discount_view";
import "./daily_discount_window";
import "./free_gift";
import "./privilege_card";
import "./privilege_card_desc_content";
import "./privilege_cards_view";
import "./welfare_card";
import "./welfares_entrance";
import "./welfares_main_window";
