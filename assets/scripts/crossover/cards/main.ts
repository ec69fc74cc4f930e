/** The cards of the crossover: the deck, its tasks, and cards that players send each other. */
import "./linkage_card_bind_player_editor_window";
import "./linkage_card_bind_player_window";
import "./linkage_card_cell_item";
import "./linkage_card_details_window";
import "./linkage_card_friends_cell";
import "./linkage_card_friends_window";
import "./linkage_card_giveAway_window";
import "./linkage_card_invite_code_window";
import "./linkage_card_key_convert_window";
import "./linkage_card_page_card_cell";
import "./linkage_card_page_list_view";
import "./linkage_card_page_task_item";
import "./linkage_card_page_task_view";
import "./linkage_card_record_cell";
import "./linkage_card_record_window";
import "./linkage_card_reward_show_window";
