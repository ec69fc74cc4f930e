/*
 * Lists, windows and small helpers that prefabs and screens of all features refer to by name. They must have
 * loaded before the first one opens.
 */
import "#scripts/client_core/reports/memory_observer";
import "#scripts/client_core/reports/performance_observer";
import "./breathe_anim";
import "#scripts/global/items/card_desc_content";
import "#scripts/global/items/claim_reward_single_item";
import "#scripts/global/windows/com_box_tip_cell";
import "#scripts/global/windows/com_box_tip_window";
import "./com_countdown";
import "#scripts/global/windows/com_help_window";
import "#scripts/global/windows/com_text_window";
import "./common_authorize_comp";
import "./common_countdown";
import "./common_head";
import "./common_labBtn_container";
import "./common_label_shadow";
import "#scripts/global/lists/common_scroll_view";
import "#scripts/global/windows/common_skill_tip";
import "#scripts/global/lists/common_table_view";
import "#scripts/global/items/gift_common_item";
import "#scripts/global/items/gift_item_tips";
import "./glow_rotate_anim";
import "#scripts/global/items/goods_item";
import "./gravity_comp";
import "#scripts/global/windows/help_list_item";
import "#scripts/global/windows/help_list_window";
import "#scripts/global/windows/loading_window";
import "#scripts/global/windows/msg_box_tip";
import "#scripts/global/windows/msg_box_window";
import "#scripts/global/windows/msg_tip_window";
import "./nodeWidgetTop";
import "#scripts/global/lists/pool_manager";
import "#scripts/global/items/reward_item";
import "#scripts/global/items/reward_item_factory";
import "#scripts/global/windows/reward_show_window";
import "#scripts/global/lists/scroll_component";
import "#scripts/global/items/seven_welfare_tips";
import "./shake_anim";
import "#scripts/global/lists/tab_container";
import "#scripts/global/lists/tabs_page_view";
import "./touch_count_node";
import "./waiting_sign";
import "#scripts/global/items/wing_gift_item_tips";
import "#scripts/global/items/wing_item";
