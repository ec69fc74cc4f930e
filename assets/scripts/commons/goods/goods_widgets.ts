/*
 * Widgets that prefabs and screens of all features refer to by name. They show the player's items, unlike
 * those in global/widgets/shared_widgets.ts.
 */
import "./common_exchange_window";
import "./common_item_cost_view";
import "./common_item_view";
import "./items_detail_window";
import "./obtain_window";
import "./open_boxes_window";
import "./select_reward_item";
import "./select_reward_window";
import "#scripts/commons/shop/common_shop_item";
import "#scripts/commons/shop/common_shop_window";
