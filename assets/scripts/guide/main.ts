/** The tutorial. */
import "./guide_hand";
import "./guide_view";
import "./guide_style_base";
import "./guide_style_upgrade_prop";
import "./guide_style_blank";
import "./guide_style_embedded";
import "./guide_block_input_view";
import "./guide_manager";
