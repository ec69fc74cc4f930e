/*
 * The lists, windows and small helpers that prefabs and screens of all features name. They have to be known before
 * the first one opens.
 */
import "./breathe_anim";
import "./com_box_tip_cell";
import "./com_box_tip_window";
import "./com_countdown";
import "./com_help_window";
import "./com_text_window";
import "./common_countdown";
import "./common_scroll_view";
import "./common_table_view";
import "./glow_rotate_anim";
import "./gravity_comp";
import "./help_list_item";
import "./help_list_window";
import "./loading_window";
import "./msg_box_tip";
import "./msg_box_window";
import "./msg_tip_window";
import "./nodeWidgetTop";
import "./pool_manager";
import "./scroll_component";
import "./shake_anim";
import "./tab_container";
import "./tabs_page_view";
import "./touch_count_node";
