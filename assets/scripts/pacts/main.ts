/** Pacts: pages of random attributes, which the player rolls again with each signing. */
import "./personal_contract_attr_window";
import "./personal_contract_auto_setting_window";
import "./personal_contract_info_view";
import "./personal_contract_view";
