/** Artifacts, called divine rings. Each gloop can wear one. */
import "./gamedata_artifact";
import "./artifact_item";
import "./artifact_simple_item";
import "./personal_artifact_window";
import "./artifact_refund_window";
import "./artifact_awake_window";
import "./artifact_awake_select_window";
import "./artifact_awake_up_window";
import "./gamedata_artifact_forge";
import "./artifact_shop_item";
import "./artifact_forge_window";
import "./artifact_draw_tips_window";
