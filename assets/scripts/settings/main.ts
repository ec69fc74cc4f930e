/* The settings and what belongs to them, and small screens of the hall. */
import "./data";
import "./byte_recorder_btn_comp";
import "./cd_key_window";
import "./decorate_window";
import "./decoration_items";
import "./hall_handbook_view";
import "./homeland_view";
import "./power_saving_window";
import "./questionnaire_tip_window";
import "./questionnaire_window";
import "./set_up_window";
import "./subscribe_window";
import "./ttsidebar_window";
