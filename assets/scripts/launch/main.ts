/* What belongs to the account and the app, and is opened from the hall. */
import "./account_channel_select_window";
import "./change_name_window";
import "./choose_language_window";
import "./japan_privacy_entrance";
import "./japan_privacy_window";
import "./native_mark_window";
import "./native_mark_window2";
import "./native_select_pay";
import "./new_version_entrance";
import "./new_version_reward_window";
import "./select_pay";
import "./server_main_window";
