/*
 * The framework's modules in the order in which they load, which is also the order in which the boot starts
 * them. A new module adds its line behind those that it needs.
 */
import "./macro";
import "./js_extents";
import "./core_module";
import "./default_config";
import "./engine";
import "./id_generate";
import "./com_utils";
import "./encode_decode";
import "./system_info";
import "./timer";
import "./relax";
import "./global_ability";
import "./game_manager";
import "./business";
import "./debug";
import "./console_tool";
import "./error_module";
import "./http";
import "./assets_loader";
import "./assets_download";
import "./ui";
import "./anim_utils";
import "./ui_utils";
import "./node_parser";
import "./ui_props_update";
import "./ui_component";
import "./obs";
import "./skeleton_extend";
import "./scene_manager";
import "./scene_adapter";
import "./view_custom";
import "./view_factory";
import "./game_view_factory";
import "./view_manager";
import "./audio_helper";
import "./and_config";
import "./remote_config";
import "./user_info";
import "./propagate";
import "./and_frame";
