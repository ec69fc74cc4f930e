/** The Gloop Guide on the welfare page, and its passes. */
import "./fund_tab";
import "./fund_item";
import "./fund_view";
import "./fund_pass_window";
