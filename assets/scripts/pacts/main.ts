/** Pacts: pages of rolled attributes that the player signs again and again. */
import "./personal_contract_attr_window";
import "./personal_contract_auto_setting_window";
import "./personal_contract_info_view";
import "./personal_contract_view";
