/** Farms, in the player's own camp and in others. */
import "./territory_farm_section";
import "./territory_farm_seed_bag_window";
import "./territory_farm_shop_window";
import "./territory_farm_crops_details_window";
import "./territory_farm_success_window";
import "./territory_farm_wheel_window";
import "./territory_farm_share_window";
import "./territory_farm_event_share_window";
import "./territory_farm_log_item_content";
