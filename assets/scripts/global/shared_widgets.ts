/*
 * The lists, windows and small helpers that prefabs and screens of all features name. They have to be known before
 * the first one opens.
 */
import "./breathe_anim";
import "./card_desc_content";
import "./claim_reward_single_item";
import "./com_box_tip_cell";
import "./com_box_tip_window";
import "./com_countdown";
import "./com_help_window";
import "./com_text_window";
import "./common_countdown";
import "./common_head";
import "./common_item_view";
import "./common_labBtn_container";
import "./common_label_shadow";
import "./common_scroll_view";
import "./common_skill_tip";
import "./common_table_view";
import "./gift_common_item";
import "./gift_item_tips";
import "./glow_rotate_anim";
import "./goods_item";
import "./gravity_comp";
import "./help_list_item";
import "./help_list_window";
import "./items_detail_window";
import "./loading_window";
import "./msg_box_tip";
import "./msg_box_window";
import "./msg_tip_window";
import "./nodeWidgetTop";
import "./obtain_window";
import "./pool_manager";
import "./reward_item";
import "./reward_item_factory";
import "./reward_show_window";
import "./scroll_component";
import "./select_reward_item";
import "./select_reward_window";
import "./seven_welfare_tips";
import "./shake_anim";
import "./tab_container";
import "./tabs_page_view";
import "./touch_count_node";
import "./wing_gift_item_tips";
import "./wing_item";
