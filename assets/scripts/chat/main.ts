/** The screens of the chat, and the window with the player's friends. */
import "./cells/chat_type_text";
import "./cells/chat_type_charge_base";
import "./cells/chat_type_share_base";
import "./cells/chat_type_bbqsos_base";
import "./chat_popup_menu";
import "./chat_scroll_view";
import "./chat_base_view";
import "./friends_item_view";
import "./friend_item";
import "./chat_session_item_view";
import "./chat_session_view";
import "./chat_window";
import "./chat_entrance_view";
import "./chat_gvg_entrance_view";
import "./chat_report_reason_window";
import "./friends_window";
