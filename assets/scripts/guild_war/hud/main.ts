/** Overlay of the war map. */
import "./gvg_fly_tip_ctrl";
import "./gvg_item_tip";
import "./gvg_main_view";
import "./gvg_march_comp";
import "./gvg_marquee_ctrl";
import "./gvg_minimap_comp";
import "./gvg_next_step";
import "./gvg_time_node_tip";
